/*
 * Fills in the explanation, shows its parts in turn and reports the tutorial step as done. The
 * second text depends on whether the offer of a full safe expires.
 */
namespace RibbonRoom;

/// <summary>Explains the safe in three pictures.</summary>
public sealed class SafeInfoPopup : BasePopup
{
    public List<Node> StepNodes = [];
    public List<Label> StepTexts = [];
    public Label SecondStepText = null!;

    public override string GetReportedName() => "piggybank_info";

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize()
    {
        bool hasCountdown = SafeHandler.Current is { DoesFullSafeExpire: true };
        SecondStepText.Text = Localizer.GetText("key_feature_orlanssafe_tutorial2" + (hasCountdown ? "" : "_version0"));
        // Runs after the second text is set, because its length can affect the common size.
        Label.MatchFontSizes(StepTexts);
        ShowPartsOneByOne(StepNodes).FireAndForget();
        Tutorials.NotifyStepDone(TutorialStepId.SafeInfo);
    }
}
