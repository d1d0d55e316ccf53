namespace Engine;

/// <summary>
/// Decides where a line may end. Korean and European languages break at spaces, Japanese between phrases. Invisible characters in a text can
/// overrule this: a zero-width space allows a line break, and a word joiner forbids it.
/// </summary>
internal static class LineBreakRules
{
    private const string CharactersForbiddenAtLineStart =
        " 、。，．！？：；）」』】ー〜…・っゃゅょぁぃぅぇぉッャュョァィゥェォ!?.,):;%％–—»";
    private const string CharactersForbiddenAtLineEnd = "（「『【¡¿(«";
    private const string PhraseEndPunctuation = "、。！？…",
        ClosingBrackets = "）」』】",
        SentenceEndPunctuation = ".!?…";

    // Japanese particles. A particle between two kanji ends a phrase. Any other hiragana there belongs to the word, as in 買い物.
    private const string JapaneseParticles = "はがをにでともへのやかなばねよ";

    private const int MinLettersAfterHyphen = 4;

    public static bool CanBreakLineAt(ReadOnlySpan<Glyph> glyphs, int index)
    {
        if (glyphs[index - 1].CanEndLine is { } canEndLine)
            return canEndLine;
        var before = glyphs[index - 1].CodePoint;
        var after = glyphs[index].CodePoint;
        if (ContainsCodePoint(CharactersForbiddenAtLineStart, after) || ContainsCodePoint(CharactersForbiddenAtLineEnd, before))
            return false;
        return before is ' ' or '-' ? CanBreakAfterSpaceOrHyphen(glyphs, index) : CanBreakBetweenCharacters(glyphs, index);
    }

    private static bool CanBreakAfterSpaceOrHyphen(ReadOnlySpan<Glyph> glyphs, int index)
    {
        // A short part after a hyphen, such as "moi" in "donne-moi", stays on the line of its word, but "garde-robe" may be split.
        if (glyphs[index - 1].CodePoint == '-' && CountLetters(glyphs[index..]) < MinLettersAfterHyphen)
            return false;
        return !ContainsCodePoint(CharactersForbiddenAtLineEnd, GetCodePointTwoPlacesBefore(glyphs, index))
            && !EndsWithWordUnsuitableAtLineEnd(glyphs[..(index - 1)]);
    }

    private static bool CanBreakBetweenCharacters(ReadOnlySpan<Glyph> glyphs, int index)
    {
        var before = glyphs[index - 1].CodePoint;
        var after = glyphs[index].CodePoint;
        if (ContainsCodePoint(PhraseEndPunctuation, before))
            return true;
        if (ContainsCodePoint(ClosingBrackets, before))
            return !IsHiragana(after);
        if (IsHiragana(before))
            return CanBreakAfterHiragana(glyphs, index);
        var isBeforeOpeningBracket = ContainsCodePoint(CharactersForbiddenAtLineEnd, after);
        return isBeforeOpeningBracket && IsJapanese(before);
    }

    private static int GetCodePointTwoPlacesBefore(ReadOnlySpan<Glyph> glyphs, int index) => index > 1 ? glyphs[index - 2].CodePoint : 0;

    private static bool CanBreakAfterHiragana(ReadOnlySpan<Glyph> glyphs, int index)
    {
        var codePointTwoPlacesBefore = GetCodePointTwoPlacesBefore(glyphs, index);
        var before = glyphs[index - 1].CodePoint;
        var after = glyphs[index].CodePoint;
        var isAfterPolitePrefix = before is 'お' or 'ご';
        if (isAfterPolitePrefix)
            return false;
        if (IsHiragana(after))
        {
            var isAfterObjectParticle = before == 'を';
            return isAfterObjectParticle || StartsWithPolitePrefix(glyphs[index..]);
        }
        var isDemonstrative = before == 'の' && codePointTwoPlacesBefore is 'こ' or 'そ' or 'あ';
        if (isDemonstrative)
            return false;
        var isBetweenKanji = IsKanji(codePointTwoPlacesBefore) && IsKanji(after);
        return !isBetweenKanji || ContainsCodePoint(JapaneseParticles, before);
    }

    /// <summary>
    /// True if a line may end between these two characters inside a phrase. This is only used for phrases that are wider than a line.
    /// </summary>
    public static bool CanSplitJapanesePhraseBetween(Glyph before, Glyph after) =>
        before.CanEndLine != false
        && !ContainsCodePoint(CharactersForbiddenAtLineStart, after.CodePoint)
        && (IsJapanese(before.CodePoint) || IsJapanese(after.CodePoint));

    // True if the text ends with a single letter, as in "a comb", or with a short word at the start of a sentence. A line should not end
    // there.
    private static bool EndsWithWordUnsuitableAtLineEnd(ReadOnlySpan<Glyph> glyphs)
    {
        var wordStart = glyphs.Length;
        while (wordStart > 0 && IsLatin(glyphs[wordStart - 1].CodePoint))
            wordStart--;
        var wordLength = glyphs.Length - wordStart;
        var beforeWord = wordStart > 0 ? glyphs[wordStart - 1].CodePoint : ' ';
        if (wordLength == 0 || beforeWord is not (' ' or '¡' or '¿' or '«'))
            return false;
        if (wordLength == 1)
            return true;
        var startsSentence = wordStart > 1 && ContainsCodePoint(SentenceEndPunctuation, glyphs[wordStart - 2].CodePoint);
        return wordLength <= 3 && startsSentence;
    }

    private static int CountLetters(ReadOnlySpan<Glyph> glyphs)
    {
        var length = 0;
        while (length < glyphs.Length && IsLatin(glyphs[length].CodePoint))
            length++;
        return length;
    }

    private static bool IsLatin(int codePoint) => codePoint < 0x250 && char.IsLetter((char)codePoint);

    private static bool StartsWithPolitePrefix(ReadOnlySpan<Glyph> glyphs) =>
        glyphs[0].CodePoint is 'お' or 'ご' && glyphs.Length > 1 && (IsKanji(glyphs[1].CodePoint) || IsKatakana(glyphs[1].CodePoint));

    private static bool ContainsCodePoint(string characters, int codePoint) =>
        codePoint is > 0 and <= char.MaxValue && characters.Contains((char)codePoint);

    private static bool IsHiragana(int codePoint) => codePoint is >= 0x3041 and <= 0x309F;

    private static bool IsKatakana(int codePoint) => codePoint is >= 0x30A0 and <= 0x30FF and not '・';

    private static bool IsKanji(int codePoint) => codePoint is >= 0x4E00 and <= 0x9FFF or '々';

    private static bool IsJapanese(int codePoint) =>
        codePoint is >= 0x3000 and <= 0x30FF or >= 0x4E00 and <= 0x9FFF or >= 0xFF00 and <= 0xFFEF;
}
