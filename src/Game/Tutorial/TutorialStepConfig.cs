namespace RibbonRoom;

/// <summary>The settings of one tutorial step in <c>content/tutorial/steps.json</c>.</summary>
public sealed class TutorialStepConfig
{
    private const float DefaultDimBackgroundAlpha = 0.65f;

    public TutorialStepId Index;

    /// <summary>Describes the step for people who edit the file.</summary>
    public string Name = "";

    /// <summary>The text keys of a character's speech, one for each page.</summary>
    [ContentReference(ContentReferenceKind.Text)]
    public List<string> TextBoxText = [];

    /// <summary>The step that must be completed before this one opens, if any.</summary>
    public TutorialStepId Precondition;

    /// <summary>The first step of the same topic. Between two topics there is a pause.</summary>
    public TutorialStepId Topic;

    /// <summary>True if a tap anywhere ends the step.</summary>
    public bool DismissWithBackgroundClick;

    /// <summary>True if the step neither dims the screen nor blocks taps on it.</summary>
    public bool HideBackground;

    /// <summary>True if the step blocks taps without dimming the screen.</summary>
    public bool TransparentBackground;

    /// <summary>True if the step opens on the home screen, false if it opens on the board.</summary>
    public bool IsMetaStep;

    /// <summary>The opacity of the dim background in percent; 0 keeps the default.</summary>
    public int CustomAlpha;

    /// <summary>The text key that is used instead of the normal one if the popped bubble leaves coins.</summary>
    [ContentReference(ContentReferenceKind.Text)]
    public string OverrideTutorialTexKey = "";

    /// <summary>True if the heroine says the text with the key <see cref="TextKey"/>.</summary>
    public bool HasText;

    /// <summary>True if the text appears letter by letter, although a tap does not close it.</summary>
    public bool RevealsTextGradually;

    /// <summary>The heroine's animation while the text is shown: a clip of the figure "guide".</summary>
    public string Mood = "talk";

    /// <summary>The heroine's text, if the step sets it in code.</summary>
    [JsonIgnore]
    public string? HeroineTextSetByCode { get; set; }

    /// <summary>True if the text appears letter by letter. A short instruction appears at once.</summary>
    [JsonIgnore]
    public bool IsTextRevealedGradually => DismissWithBackgroundClick || TextBoxText.Count > 0 || RevealsTextGradually;

    [JsonIgnore]
    public string TextKey => $"TutorialStep{Index:D}";

    [JsonIgnore]
    public float DimBackgroundAlpha =>
        CustomAlpha >= 1 ? CustomAlpha / 100f
        : TransparentBackground ? 0
        : DefaultDimBackgroundAlpha;

    public static List<TutorialStepConfig> LoadAllStepConfigs() =>
        JsonUtils.DeserializeContentFile<List<TutorialStepConfig>>("tutorial/steps") ?? [];

    /// <summary>True if the step has a text. A feature can add its own text to a step that has none.</summary>
    public bool HasTextToShow(string featureTextTableName) =>
        HasText
        || HeroineTextSetByCode != null
        || TextBoxText.Count > 0
        || LocalizedTexts.Find($"{featureTextTableName}/{TextKey}") != null;

    public string GetStepNameForAnalytics() => $"{AnalyticsEvents.AnalyticsReasonPrefix.Tutorial.Text}_{Index:D}";
}
