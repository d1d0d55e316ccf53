/*
 * Prepares the text and hides the parts in Initialize, then lets Explain reveal them once the
 * opening animation is complete.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>The safe in three pictures: serve, save up, open.</summary>
public sealed class OrlanSafeInfoPopup : BasePopup
{
    private const float StepSeconds = 0.2f;

    public List<Node> AnimateObjects = [];
    public Label GemSafeText = null!;

    public override Action CloseAction => ClosePopupClick;

    public override string GetName() => "piggybank_info";

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize()
    {
        bool hasCountdown = OrlansSafeHandler.Current is { HasCountdown: true };
        GemSafeText.Text = Localizer.Text("key_feature_orlanssafe_tutorial2" + (hasCountdown ? "" : "_version0"));
        AnimateObjects.ForEach(part => part.SetScale(0));
        OnOpeningAnimationComplete += () => Explain().Forget();
        // The lesson counts as finished on opening, not once the pictures have been shown.
        Lessons.Finish(TutorialIndex.SafeInfo);
    }

    public override void ClosePopupClick() => PopupManager.DismissPopupPreventAutoPopup(this);

    private async Task Explain()
    {
        // Input is held until the delay after the last part ends, which takes 0.6 seconds for
        // three parts.
        using var hold = ScreenInput.Hold(this);
        foreach (var part in AnimateObjects)
        {
            // Not awaited, so the next part starts after StepSeconds even if this one is still
            // moving.
            _ = AnimationLoop.Named("Arrive").StartAnim(part);
            await Async.Delay(StepSeconds, Life);
        }
    }
}
