namespace RibbonRoom;

/// <summary>The safe in three pictures: serve, save up, open.</summary>
public sealed class SafeInfoPopup : BasePopup
{
    public List<Node> AnimateObjects = [];
    public List<Label> StepTexts = [];
    public Label GemSafeText = null!;

    public override string GetName() => "piggybank_info";

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize()
    {
        bool hasCountdown = SafeHandler.Current is { HasCountdown: true };
        GemSafeText.Text = Localizer.Text("key_feature_orlanssafe_tutorial2" + (hasCountdown ? "" : "_version0"));
        Label.Match(StepTexts);
        BringIn(AnimateObjects).Forget();
        Lessons.Finish(TutorialIndex.SafeInfo);
    }
}
