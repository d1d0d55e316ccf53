/*
 * Puts one slip after another into a copy of the game's texts, runs ContentCheck over the whole
 * copy once and expects a message for each. A single run has to report them all and not stop at
 * the first.
 */
using Tests.EngineTests;

namespace Tests.LocalizationTests;

public class TextCheckTests
{
    /// <summary>
    /// Each row names a file, the text to replace, its replacement and part of the expected
    /// message. Renaming "key_accept" to "key_ok" in en/tasks, for example, collides with the key
    /// in en/popups.
    /// </summary>
    [Fact]
    public void EveryKindOfSlipInTheTextsIsNamed()
    {
        (string File, string Good, string Bad, string Fault)[] mistakes =
        [
            ("de/popups", "\"key_cancel\"", "\"key_cancle\"", "texts/de: key_cancel is not translated"),
            ("de/popups", "\"key_ok\"", "\"key_okay\"", "texts/de: key_okay has no English text"),
            ("fr/settings", "{0}", "{1}", "texts/fr: key_settings_version must have the same placeholders"),
            ("fr/popups", "[0]", "3", "contains_items must have the same placeholders"),
            ("es/tutorial", "</color>", "", "texts/es: TutorialStep1 must have the same placeholders"),
            ("es/shop", "\"key_shop\": \"", "\"key_shop\": \"ᚠ", "texts/es: key_shop needs 'ᚠ'"),
            ("en/tasks", "\"key_accept\"", "\"key_ok\"", "key_ok is defined twice: in texts/en/popups.json and texts/en/tasks.json"),
            ("en/settings", "\"key_korean\"", "\"key_corean\"", "Localizer.cs: key_korean has no English text"),
        ];
        using var content = new ContentCopy();
        // Replace changes nothing if the good text is no longer in the file; the expected message
        // is then missing and the test fails.
        foreach (var (file, good, bad, _) in mistakes)
            content.Write($"texts/{file}.json", Assets.ReadText($"texts/{file}.json").Replace(good, bad));

        var faults = ContentCheck.FindAllErrors(content.Folder);

        // Without the fonts, which a build fetches only where npm is installed, letters go unchecked.
        Assert.All(mistakes.Where(mistake => Font.AreGameFontsInstalled || !mistake.Bad.Contains('ᚠ')), mistake =>
            Assert.Contains(faults, fault => fault.Contains(mistake.Fault))
        );
    }
}
