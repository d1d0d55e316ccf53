/*
 * Shows on the home screen how far the safe is filled, and lets newly earned gems fly into it.
 * UpdateTick compares the state with the last one shown and touches the text, gem picture and
 * badge only if it differs. Animate ends by setting the waiting gems to 0, which UpdateTick then
 * picks up as a higher count.
 */
namespace RibbonRoom;

/// <summary>The safe's icon at home. The gems of the last tasks fly into it when the player comes home.</summary>
public sealed class SafeIcon : BaseHomeIcon, IAnimatedHomeIcon
{
    public Label StateText = null!;
    public Node GemIcon = null!;

    // The text is only made when it changes.
    private (bool IsFull, long? Value)? _shown;

    public override FeatureIconType IconType => FeatureIconType.SAFE;

    private static PiggyBankEntity Record => SafeHandler.Record;

    public bool IsValidToPlay() => Record.IsWaitingGemsAvailable() && IsButtonComponentEnabled();

    public void Animate(Action callback)
    {
        if (HomeIconGridController is { } grid)
            grid.FocusWithAnimation(this, () => AnimateAfterFocus(callback));
        else
            AnimateAfterFocus(callback);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<SafePopup>(popup => popup.Initialize());
    }

    protected override void UpdateTick()
    {
        int gems = Math.Max(0, Record.PiggyBankTotalGemCount - Record.WaitingPiggyBankGems);
        // Uses the reduced count, so a safe with a cap of 100 that holds 100 with 5 waiting shows
        // 95, and only counts as full after the flight.
        bool isFull = gems >= SafeHandler.Data.GetCurrentMax(Record);
        // An offer that began under other rules doesn't end any more.
        bool isEnding = isFull && SafeHandler.Current is { HasCountdown: true } && Record.IsFullCountdownStarted();
        // Null means that no countdown is shown; a time that has run out stays at 0.
        long? remaining = isEnding ? Math.Max(0, Record.GetRemainingOfferTime()) : null;
        var state = (isFull, isFull ? remaining / 1000 : gems);
        if (state == _shown)
            return;
        _shown = state;
        StateText.Text =
            !isFull ? $"{gems}"
            : remaining is { } time ? TimeTexts.GetCountdownText(time)
            : Localizer.Text("key_orlanssafe_full");
        GemIcon.SetActive(!isFull);
        NotificationBadge?.ShowNews(isFull);
    }

    private void AnimateAfterFocus(Action callback) =>
        FlyingHomeBadge.Create("AnimatedSafeGems", ButtonRectTransform, $"+{Record.WaitingPiggyBankGems}", () =>
        {
            // Cleared on landing and before the save, so that the saved data no longer contains
            // gems that have already flown.
            Record.WaitingPiggyBankGems = 0;
            EventBusRaiser.SaveBoard();
            callback();
        });
}
