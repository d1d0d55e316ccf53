using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Checks the order of the tutorial steps, and that everything they refer to exists.</summary>
internal static class TutorialChecks
{
    private const float MinFontSize = 42;

    /// <summary>The number of times that the tutorial uses the sewing machine in balance group A. In group B it is one less.</summary>
    private const int SewingMachineUseCountInTutorial = 3;

    [ContentCheck]
    private static IEnumerable<string> FindTooLongTexts()
    {
        if (!Font.AreGameFontsInstalled)
            yield break;
        var speechLabel = ViewFactory.Create<TutorialTextBox>("TutorialTextBox", Node.Root).HeroineText;
        foreach (var language in Localizer.LanguageCodes)
        foreach (var (key, words) in LocalizedTexts.GetAllTexts(language).Where(text => text.Key.Contains("TutorialStep")))
        {
            var (fits, fontSize) = MeasureTextInLanguage(speechLabel, words, language);
            if (!fits || fontSize < MinFontSize)
                yield return $"content/texts/{language}: {key} is too long for the speech bubble: its font size would be {fontSize:0}, but must be at least {MinFontSize}";
        }
    }

    /// <summary>Shows the text with the fonts of a language, and returns whether it fits the label and at which font size.</summary>
    private static (bool Fits, float FontSize) MeasureTextInLanguage(Label label, string text, string language)
    {
        var previousLanguage = LocalizedTexts.CurrentLanguage;
        LocalizedTexts.CurrentLanguage = language;
        label.Text = text;
        var result = (!label.IsTooLargeForNode, label.FontSizeAfterShrinking);
        LocalizedTexts.CurrentLanguage = previousLanguage;
        return result;
    }

    /// <summary>The sewing box must give what the sewing machine asks for, in both test groups with their own balance values.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindWrongSewingBoxItems()
    {
        var requestedItems = JsonUtils
            .DeserializeContentFile<MachineConfig>("defaults/default_sewing_machine_tasks")!
            .ProgressiveItemGoals.Take(SewingMachineUseCountInTutorial)
            .Select(goal => $"{goal.SetID}_{goal.Level}");
        const string SewingBox = "80_4";
        var spawners = JObject.Parse(Assets.ReadText("defaults/default_spawner_config.json"));
        var spawnedItems = spawners
            .SelectTokens($"$..[?(@.SetIDLevel == '{SewingBox}')].TutorialItems[*].SetIDLevel")
            .Select(item => (string)item!);
        if (!requestedItems.SequenceEqual(spawnedItems))
            yield return $"The sewing box gives {string.Join(' ', spawnedItems)} in its tutorial, but the sewing machine asks for {string.Join(' ', requestedItems)}";
    }

    [ContentCheck]
    private static IEnumerable<string> FindTutorialStepErrors()
    {
        var steps = TutorialStepConfig.LoadAllStepConfigs();
        var guide = ViewFactory.Create<TutorialTextBox>("TutorialTextBox", Node.Root).Heroine;
        foreach (var (place, step) in steps.Index())
        {
            var where = $"content/tutorial/steps.json: step {step.Index:D}";
            if (place > 0 && steps[place - 1].Index >= step.Index)
                yield return $"{where} must come after the steps with lower numbers";
            if (TutorialStepFactory.CreateStep(step.Index) == null)
                yield return $"{where} has no code in TutorialStepFactory";
            if (step.Topic != 0 && !steps.Exists(other => other.Index == step.Topic && other.Topic == step.Topic))
                yield return $"{where}: Topic is {step.Topic:D}, but no step with this number starts the topic";
            if (step.Precondition != 0 && !steps.Exists(other => other.Index == step.Precondition))
                yield return $"{where}: Precondition is step {step.Precondition:D}, which does not exist";
            if (!guide.HasClip(step.Mood))
                yield return $"{where}: the figure of the guide has no animation '{step.Mood}'";
            if (step.HasText && LocalizedTexts.Find(step.TextKey) == null)
                yield return $"{where}: there is no text '{step.TextKey}'";
        }
    }
}
