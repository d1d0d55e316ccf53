namespace Engine;

/// <summary>Where a line may end. Korean, like the European languages, breaks at spaces; Japanese between its phrases.</summary>
internal static class LineBreaks
{
    private const string NeverFirst = " 、。，．！？：；）」』】ー〜…・っゃゅょぁぃぅぇぉッャュョァィゥェォ!?.,):;%％–—";
    private const string NeverLast = "（「『【¡¿(";
    private const string EndsPhrase = "、。！？…）」』】";

    // One of these between two kanji ends a phrase; any other belongs to the word, as in 買い物 and 引っ越し.
    private const string Particles = "はがをにでともへのやかなばねよ";

    public static bool MayBreak(ReadOnlySpan<Letter> letters, int at)
    {
        var (before, after) = (letters[at - 1].Code, letters[at].Code);
        if (IsOneOf(NeverFirst, after) || IsOneOf(NeverLast, before))
            return false;
        if (before is ' ' or '-' || IsOneOf(EndsPhrase, before))
            return !EndsWithLoneLetter(letters[..(at - 1)]);
        if (!IsHiragana(before))
            return IsOneOf(NeverLast, after) && IsJapanese(before);
        if (before is 'お' or 'ご')
            return false;
        if (IsHiragana(after))
            return before == 'を' || IsPolitePrefix(letters, at);
        return !IsKanji(after) || at < 2 || !IsKanji(letters[at - 2].Code) || IsOneOf(Particles, before);
    }

    /// <summary>The last resort where not even one phrase fits into the line.</summary>
    public static bool MayTear(int before, int after) => !IsOneOf(NeverFirst, after) && (IsJapanese(before) || IsJapanese(after));

    // As the "a" in "a comb", which would hang at the end of its line.
    private static bool EndsWithLoneLetter(ReadOnlySpan<Letter> letters) =>
        letters is [.., { Code: < 0x250 and var letter }]
        && char.IsLetter((char)letter)
        && (letters.Length == 1 || letters[^2].Code == ' ');

    private static bool IsPolitePrefix(ReadOnlySpan<Letter> letters, int at) =>
        letters[at].Code is 'お' or 'ご' && at + 1 < letters.Length && (IsKanji(letters[at + 1].Code) || IsKatakana(letters[at + 1].Code));

    private static bool IsOneOf(string set, int code) => code is > 0 and <= char.MaxValue && set.Contains((char)code);

    private static bool IsHiragana(int code) => code is >= 0x3041 and <= 0x309F;

    private static bool IsKatakana(int code) => code is >= 0x30A0 and <= 0x30FF and not '・';

    private static bool IsKanji(int code) => code is >= 0x4E00 and <= 0x9FFF or '々';

    private static bool IsJapanese(int code) => code is >= 0x3000 and <= 0x30FF or >= 0x4E00 and <= 0x9FFF or >= 0xFF00 and <= 0xFFEF;
}
