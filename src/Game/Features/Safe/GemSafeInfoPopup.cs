/*
 * Fills in the popup's texts and starts the staged reveal of its parts, all from Initialize, which
 * the main popup calls when its info button is clicked.
 */
namespace RibbonRoom;

/// <summary>Explains the safe in three pictures.</summary>
public sealed class GemSafeInfoPopup : BasePopup
{
    public List<Node> NodesShownOneByOne = [];
    public List<Label> ExplanationTexts = [];
    public Label SecondExplanationText = null!;

    public override string GetNameForAnalytics() => "piggybank_info";

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize()
    {
        bool hasCountdown = GemSafeHandler.Current is { DoesFullSafeExpire: true };
        // A missing Current counts as no countdown too, which gives
        // key_feature_orlanssafe_tutorial2_version0.
        SecondExplanationText.Text = Localizer.GetText("key_feature_orlanssafe_tutorial2" + (hasCountdown ? "" : "_version0"));
        Label.EqualizeFontSizes(ExplanationTexts);
        ShowPartsOneByOne(NodesShownOneByOne).FireAndForget();
        Tutorials.NotifyOfStepActionDone(TutorialStepId.SafeInfo);
    }
}
