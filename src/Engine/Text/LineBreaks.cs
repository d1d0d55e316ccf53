namespace Engine;

/// <summary>Decides where a line may end. Korean and European languages break at spaces, Japanese between phrases.</summary>
internal static class LineBreaks
{
    private const string ForbiddenLineStarts = " 、。，．！？：；）」』】ー〜…・っゃゅょぁぃぅぇぉッャュョァィゥェォ!?.,):;%％–—»";
    private const string ForbiddenLineEnds = "（「『【¡¿(«";
    private const string PhraseEnds = "、。！？…",
        ClosingBrackets = "）」』】",
        SentenceEnds = ".!?…";

    // A particle between two kanji ends a phrase. Any other hiragana belongs to the word, as in 買い物 and 引っ越し.
    private const string JapaneseParticles = "はがをにでともへのやかなばねよ";

    private const int MinLettersAfterHyphen = 4;

    public static bool CanBreakLineAt(ReadOnlySpan<Glyph> letters, int at)
    {
        var secondBefore = at > 1 ? letters[at - 2].CodePoint : 0;
        var before = letters[at - 1].CodePoint;
        var after = letters[at].CodePoint;
        if (ContainsCodePoint(ForbiddenLineStarts, after) || ContainsCodePoint(ForbiddenLineEnds, before))
            return false;
        // A short part such as "moi" in "donne-moi" stays with its word, but "garde-robe" may be split.
        if (before is '-' && CountLetters(letters[at..]) < MinLettersAfterHyphen)
            return false;
        if (before is ' ' or '-')
            return !ContainsCodePoint(ForbiddenLineEnds, secondBefore) && !EndsWithWordToKeepWithNext(letters[..(at - 1)]);

        if (ContainsCodePoint(PhraseEnds, before))
            return true;
        if (ContainsCodePoint(ClosingBrackets, before))
            return !IsHiragana(after);
        var isBeforeOpeningBracket = ContainsCodePoint(ForbiddenLineEnds, after);
        if (!IsHiragana(before))
            return isBeforeOpeningBracket && IsJapanese(before);
        return CanBreakAfterHiragana(letters, at, secondBefore);
    }

    private static bool CanBreakAfterHiragana(ReadOnlySpan<Glyph> letters, int at, int secondBefore)
    {
        var before = letters[at - 1].CodePoint;
        var after = letters[at].CodePoint;
        var isPrefix = before is 'お' or 'ご';
        if (isPrefix)
            return false;
        if (IsHiragana(after))
            return before == 'を' || IsPolitePrefix(letters, at);
        var isDemonstrative = before == 'の' && secondBefore is 'こ' or 'そ' or 'あ';
        if (isDemonstrative)
            return false;
        var isBetweenKanji = IsKanji(secondBefore) && IsKanji(after);
        return !isBetweenKanji || ContainsCodePoint(JapaneseParticles, before);
    }

    /// <summary>True if a line may end inside a phrase, which is only used if no phrase fits into the line.</summary>
    public static bool CanBreakPhraseBetween(int before, int after) =>
        !ContainsCodePoint(ForbiddenLineStarts, after) && (IsJapanese(before) || IsJapanese(after));

    // True if the text ends with a single letter, as in "a comb", or with a short word at the start of a sentence. A line should not end
    // there.
    private static bool EndsWithWordToKeepWithNext(ReadOnlySpan<Glyph> letters)
    {
        var wordStart = letters.Length;
        while (wordStart > 0 && IsLatin(letters[wordStart - 1].CodePoint))
            wordStart--;
        var wordLength = letters.Length - wordStart;
        var beforeWord = wordStart > 0 ? letters[wordStart - 1].CodePoint : ' ';
        if (wordLength == 0 || beforeWord is not (' ' or '¡' or '¿' or '«'))
            return false;
        if (wordLength == 1)
            return true;
        var startsSentence = wordStart > 1 && ContainsCodePoint(SentenceEnds, letters[wordStart - 2].CodePoint);
        return wordLength <= 3 && startsSentence;
    }

    private static int CountLetters(ReadOnlySpan<Glyph> letters)
    {
        var length = 0;
        while (length < letters.Length && IsLatin(letters[length].CodePoint))
            length++;
        return length;
    }

    private static bool IsLatin(int code) => code < 0x250 && char.IsLetter((char)code);

    private static bool IsPolitePrefix(ReadOnlySpan<Glyph> letters, int at) =>
        letters[at].CodePoint is 'お' or 'ご'
        && at + 1 < letters.Length
        && (IsKanji(letters[at + 1].CodePoint) || IsKatakana(letters[at + 1].CodePoint));

    private static bool ContainsCodePoint(string set, int code) => code is > 0 and <= char.MaxValue && set.Contains((char)code);

    private static bool IsHiragana(int code) => code is >= 0x3041 and <= 0x309F;

    private static bool IsKatakana(int code) => code is >= 0x30A0 and <= 0x30FF and not '・';

    private static bool IsKanji(int code) => code is >= 0x4E00 and <= 0x9FFF or '々';

    private static bool IsJapanese(int code) => code is >= 0x3000 and <= 0x30FF or >= 0x4E00 and <= 0x9FFF or >= 0xFF00 and <= 0xFFEF;
}
