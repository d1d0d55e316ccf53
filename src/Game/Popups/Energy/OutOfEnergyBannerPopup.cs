/*
 * Shows a short banner, then closes it and opens the energy popup. Open does nothing while such a
 * banner is active. StartOpening puts it on screen and starts the sequence without waiting for it.
 * OnClicked sets a flag and nothing more; the running sequence reads it and does the closing.
 */
namespace RibbonRoom;

/// <summary>A banner that appears when the player runs out of energy, before the energy popup opens.</summary>
public sealed class OutOfEnergyBannerPopup : BasePopup, IEventThemed
{
    private const float MaxVisibleSeconds = 1.2f;

    public Node Banner = null!;
    public AnimationPreset AppearAnimation = null!;
    public AnimationPreset DisappearAnimation = null!;

    /// <summary>
    /// A click during the appear animation is kept here, so the wait that follows ends at once.
    /// </summary>
    private bool _isClicked;

    public bool UsesEventTheme => CurrentGame.ShownBoardData.UsesEventEnergy();

    public override Action EscapeOrOutsideClickAction => OnClicked;

    public static void Open()
    {
        if (!PopupManager.IsPopupActive<OutOfEnergyBannerPopup>())
            PopupManager.Open<OutOfEnergyBannerPopup>();
    }

    public override void PlayOpeningSound() { }

    public override string GetNameForAnalytics() => "";

    public void OnClicked() => _isClicked = true;

    /// <summary>Shows the banner without an opening animation, which would block the player's click.</summary>
    public override void StartOpening()
    {
        ShowWithoutAnimation();
        PopupStack.PopupBackgrounds.FadeToTargetAlphas();
        PlayBannerThenOpenEnergyPopup().FireAndForget();
    }

    private async Task PlayBannerThenOpenEnergyPopup()
    {
        SoundEffects.Play(SoundController.Sounds.OutOfEnergyPrePopupArrival);
        await AppearAnimation.StartAnimation(Banner).WaitForEnd(DestroyToken);
        // The 1.2 seconds start after the appear animation, so the banner is on screen longer than
        // that.
        await Async.WaitUntil(() => _isClicked, MaxVisibleSeconds, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.OutOfEnergyPrePopupLeave);
        await DisappearAnimation.StartAnimation(Banner).WaitForEnd(DestroyToken);

        // No closing sound, as the leaving sound has already played.
        Close(withoutSound: true);
        EnergyPopup.Open(isAutomatic: true);
    }
}
