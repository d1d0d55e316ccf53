/*
 * Plants known mistakes in a copy of the text files, runs the content checks once over that copy
 * and expects an error for each mistake.
 */
namespace Tests.LocalizationTests;

public class TextContentTests
{
    /// <summary>
    /// An expected error is only a part of the message, so a row may leave out the language or the
    /// file. Further errors, such as those that one mistake causes in several places, do not fail
    /// the test.
    /// </summary>
    [Fact]
    public void ContentChecksReportEachKindOfMistakeInTheTexts()
    {
        (string File, string Text, string Mistake, string Error)[] mistakes =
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
        using var content = new ContentFolderCopy();
        // Replace returns the text unchanged if it does not find the searched part. A row whose
        // text has left the file therefore plants nothing.
        foreach (var (file, text, mistake, _) in mistakes)
            content.WriteFile($"texts/{file}.json", Assets.ReadText($"texts/{file}.json").Replace(text, mistake));

        var errors = ContentCheckRunner.FindAllErrors(content.FolderPath);

        // The check for missing characters needs the game's fonts, which are only installed if the build found npm.
        Assert.All(mistakes.Where(mistake => Font.AreGameFontsInstalled || !mistake.Mistake.Contains('ᚠ')), mistake =>
            Assert.Contains(errors, error => error.Contains(mistake.Error))
        );
    }
}
