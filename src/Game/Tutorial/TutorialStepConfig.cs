namespace RibbonRoom;

/// <summary>The authored settings of one tutorial step, from <c>content/tutorial/steps.json</c>.</summary>
public sealed class TutorialStepConfig
{
    private const float DefaultBackgroundAlpha = 0.65f;

    public TutorialStepId Index;

    /// <summary>For whoever edits the list.</summary>
    public string Name = "";

    /// <summary>The text keys of a speech that is tapped through page by page.</summary>
    [ContentReference(ContentReferenceKind.Text)]
    public List<string> TextBoxText = [];

    /// <summary>The step that must be completed before this one opens, if any.</summary>
    public TutorialStepId Precondition;

    /// <summary>
    /// The first step of the topic it belongs to. Between two topics the player is left alone for a while; a step without one comes
    /// whenever it has an occasion.
    /// </summary>
    public TutorialStepId Topic;
    public bool DismissWithBackgroundClick;
    public bool HideBackground;
    public bool TransparentBackground;
    public bool IsMetaStep;

    /// <summary>The dim's alpha in percent; 0 keeps the default.</summary>
    public int CustomAlpha;

    /// <summary>Said in place of the usual text when a burst bubble leaves coins.</summary>
    [ContentReference(ContentReferenceKind.Text)]
    public string OverrideTutorialTexKey = "";
    public bool HasText;

    /// <summary>The clip of the figure "guide" with which the heroine says the text.</summary>
    public string Mood = "talk";

    /// <summary>What the heroine says, if the step words it itself.</summary>
    [JsonIgnore]
    public string? CustomText { get; set; }

    /// <summary>What wants to be read appears letter by letter; what only says where to tap is there at once.</summary>
    [JsonIgnore]
    public bool IsTextRevealedGradually => DismissWithBackgroundClick || TextBoxText.Count > 0 || Index >= TutorialStepId.FeatureIcon;

    [JsonIgnore]
    public string TextKey => $"TutorialStep{Index:D}";

    [JsonIgnore]
    public float BackgroundAlpha =>
        CustomAlpha >= 1 ? CustomAlpha / 100f
        : TransparentBackground ? 0
        : DefaultBackgroundAlpha;

    public static List<TutorialStepConfig> LoadAll() => JsonUtils.LoadFromFile<List<TutorialStepConfig>>("tutorial/steps")!;

    /// <summary>A feature may also have words of its own for a step that is silent otherwise.</summary>
    public bool HasTextToShow(string featureTextTable) =>
        HasText || CustomText != null || TextBoxText.Count > 0 || LocalizedTexts.Find($"{featureTextTable}/{TextKey}") != null;

    public string GetReportName() => $"{ReportEvents.ReasonPrefix.Tutorial.Value}_{Index:D}";
}
