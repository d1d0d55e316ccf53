/*
 * Keeps the icon's text in step with the safe and plays the flight of waiting gems. UpdateTick
 * touches the views only when the text changes. Animate first brings the icon into view if there
 * is a grid; Fly then clears the waiting gems, so that the next tick shows the full total.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>The safe's icon at home. The gems of the last tasks fly into it when the player comes home.</summary>
public sealed class OrlanSafeButtonController : BaseHomeIcon, IAnimatedHomeIcon
{
    public Label PiggyBankText = null!;
    public Node GemIcon = null!;

    private string _text = "";

    public override FeatureIconType IconType => FeatureIconType.PIGGY_BANK;

    private static PiggyBankEntity Record => OrlansSafeHandler.Record;

    public bool IsValidToPlay() => Record.IsWaitingGemsAvailable() && IsButtonComponentEnabled();

    public void Animate(Action callback)
    {
        if (HomeIconGridController is { } grid)
            grid.FocusWithAnimation(this, () => Fly(callback));
        else
            Fly(callback);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.ShowInstantOrlansSafe(isUserClick: true);
    }

    protected override void UpdateTick()
    {
        // Waiting gems are left out until they land: 120 in the safe with 20 waiting shows 100,
        // which is not yet full at a maximum of 120.
        int max = OrlansSafeHandler.Data.GetCurrentMax(Record),
            shown = Math.Max(0, Record.PiggyBankTotalGemCount - Record.WaitingPiggyBankGems);
        bool isFull = shown >= max;
        string text =
            !isFull ? $"{shown}"
            : Record.IsFullCountdownStarted() ? DateUtils.GetCountdownText(Math.Max(0, Record.GetRemainingOfferTime()), true)
            : Localizer.Text("key_orlanssafe_full");
        if (text == _text)
            return;
        _text = PiggyBankText.Text = text;
        GemIcon.SetActive(!isFull);
        ArrangeNotification(isFull, "", isText: false);
    }

    private void Fly(Action callback) =>
        AnimatedLevelCrown.Create("AnimatedSafeGems", ButtonRectTransform, $"+{Record.WaitingPiggyBankGems}", () =>
        {
            // Cleared before the save is requested, so that gems that have already flown are not
            // saved as waiting.
            Record.WaitingPiggyBankGems = 0;
            EventBusRaiser.SaveBoard();
            callback();
        });
}
