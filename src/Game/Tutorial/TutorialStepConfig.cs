namespace VevazAzovaz.Tutorial;

/// <summary>The authored settings of one tutorial step.</summary>
public partial class TutorialStepConfig
{
    public int Index;
    public string Name = "";
    public List<string> TextBoxText = [];

    /// <summary>The step that must be completed before this one opens; 0 for none.</summary>
    public int Precondition;
    public bool DismissWithBackgroundClick;
    public bool HideBackground;
    public bool TransparentBackground;
    public bool IsMetaStep;
    public bool IsEvent;

    /// <summary>The dim's alpha in percent; 0 keeps the default.</summary>
    public int CustomAlpha;
    public string OverrideTutorialTexKey = "";
    public bool IsGeneric;
    public bool HasText;
    public bool IgnoreText;
    public bool IsPausable;

    [JsonIgnore] public TutorialIndex TutorialIndex => (TutorialIndex)Index;
    [JsonIgnore] public TutorialIndex PreconditionTutorialIndex => (TutorialIndex)Precondition;

    public bool UseTextBox() => HasText || TextBoxText.Count > 0;
}
