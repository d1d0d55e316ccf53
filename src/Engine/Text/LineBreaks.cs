namespace Engine;

/// <summary>Where a line may end. Korean, like the European languages, breaks at spaces; Japanese between its phrases.</summary>
internal static class LineBreaks
{
    private const string ForbiddenLineStarts = " 、。，．！？：；）」』】ー〜…・っゃゅょぁぃぅぇぉッャュョァィゥェォ!?.,):;%％–—»";
    private const string ForbiddenLineEnds = "（「『【¡¿(«";
    private const string PhraseEnds = "、。！？…",
        ClosingBrackets = "）」』】",
        SentenceEnds = ".!?…";

    // One of these between two kanji ends a phrase; any other belongs to the word, as in 買い物 and 引っ越し.
    private const string JapaneseParticles = "はがをにでともへのやかなばねよ";

    private const int MinLettersAfterHyphen = 4;

    public static bool CanBreak(ReadOnlySpan<Glyph> letters, int at)
    {
        var (before, after) = (letters[at - 1].CodePoint, letters[at].CodePoint);
        if (IsOneOf(ForbiddenLineStarts, after) || IsOneOf(ForbiddenLineEnds, before))
            return false;
        // "donne-moi" is read as one word, "garde-robe" may be parted.
        if (before is '-' && CountLetters(letters[at..]) < MinLettersAfterHyphen)
            return false;
        if (before is ' ' or '-')
            return !EndsWithShortWord(letters[..(at - 1)]) && !(at > 1 && IsOneOf(ForbiddenLineEnds, letters[at - 2].CodePoint));
        if (IsOneOf(PhraseEnds, before) || IsOneOf(ClosingBrackets, before))
            return IsOneOf(PhraseEnds, before) || !IsHiragana(after);
        if (!IsHiragana(before))
            return IsOneOf(ForbiddenLineEnds, after) && IsJapanese(before);
        if (before is 'お' or 'ご')
            return false;
        if (IsHiragana(after))
            return before == 'を' || IsPolitePrefix(letters, at);
        if (before == 'の' && at > 1 && letters[at - 2].CodePoint is 'こ' or 'そ' or 'あ')
            return false;
        return !IsKanji(after) || at < 2 || !IsKanji(letters[at - 2].CodePoint) || IsOneOf(JapaneseParticles, before);
    }

    /// <summary>The last resort where not even one phrase fits into the line.</summary>
    public static bool CanBreakInsidePhrase(int before, int after) =>
        !IsOneOf(ForbiddenLineStarts, after) && (IsJapanese(before) || IsJapanese(after));

    // A lone letter, as in "a comb", or a short word that has just begun a sentence.
    private static bool EndsWithShortWord(ReadOnlySpan<Glyph> letters)
    {
        var length = 0;
        while (length < letters.Length && IsLatin(letters[^(length + 1)].CodePoint))
            length++;
        var isWord = length > 0 && (length == letters.Length || letters[^(length + 1)].CodePoint is ' ' or '¡' or '¿' or '«');
        return isWord
            && (length == 1 || (length <= 3 && length + 1 < letters.Length && IsOneOf(SentenceEnds, letters[^(length + 2)].CodePoint)));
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

    private static bool IsOneOf(string set, int code) => code is > 0 and <= char.MaxValue && set.Contains((char)code);

    private static bool IsHiragana(int code) => code is >= 0x3041 and <= 0x309F;

    private static bool IsKatakana(int code) => code is >= 0x30A0 and <= 0x30FF and not '・';

    private static bool IsKanji(int code) => code is >= 0x4E00 and <= 0x9FFF or '々';

    private static bool IsJapanese(int code) => code is >= 0x3000 and <= 0x30FF or >= 0x4E00 and <= 0x9FFF or >= 0xFF00 and <= 0xFFEF;
}
