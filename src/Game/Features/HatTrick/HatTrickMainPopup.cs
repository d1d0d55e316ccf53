using UIInfo = VevazAzovaz.RewardFx.BaseRewardImage.UIInfo;

namespace VevazAzovaz.RecurringEvents;

/// <summary>The stage: shelves of hats, a wand, and the prizes that have come out so far.</summary>
public sealed partial class HatTrickMainPopup : RecurringEventPopupBase, IEventReceiver<RecurringEvent.EventCurrencyChanged>
{
    public Button CloseButton = null!;
    public HatTrickLevelBarInfoController LevelBar = null!;

    /// <summary>What the bunny of this level brings.</summary>
    public Label BunnyInfoText = null!;
    public Layout BunnyRewards = null!;

    /// <summary>Holds the shelves.</summary>
    public Node LevelParent = null!;
    public Figure Wand = null!;

    public Button StickButton = null!;
    public Picture StickIcon = null!;
    public Label StickCountText = null!;
    public Node PlusIcon = null!;

    public Button InventoryButton = null!;
    public Node InventoryPanel = null!;
    public Layout InventoryRewards = null!;

    /// <summary>Lies under the two panels that open on a tap, and closes them.</summary>
    public Button ClosePanelButton = null!;

    public HatTrickPrizePanel BigRewardPanel = null!;
    public HatTrickPrizePanel GrandPrizePanel = null!;

    /// <summary>Jumps out of its hat, and home to the bar.</summary>
    public Picture BunnyIcon = null!;
    public Picture ChestIcon = null!;

    private InputHold? _hold;

    private HatTrickHandler Trick => (HatTrickHandler)Handler;

    private HatTrickAnimationData Timing => Trick.Content.AnimationData;

    public override Sequence GetOpeningAnimation() => PopupManager.GetFullScaledOpeningAnimation(this);

    public override Node? GetTutorialTarget(ITutorialHandler feature, TutorialIndex step) =>
        feature != Handler || !_isLevelReady
            ? null
            : step switch
            {
                TutorialIndex.Tutorial_1002 => LevelParent,
                TutorialIndex.Tutorial_1007 => HatOfTheLesson,
                _ => base.GetTutorialTarget(feature, step),
            };

    public void OnEvent(RecurringEvent.EventCurrencyChanged e)
    {
        if (e.ID == Handler.ID)
            ShowSticks();
    }

    public void OnStickClicked() => Handler.Offer(SpecialOfferTriggerType.EventCurrencyButton);

    public void OnInventoryClicked()
    {
        if (Trick.GetInventoryRewardImageInfos() is not { Count: > 0 } won)
            return;
        InventoryRewards.Node.DestroyChildren();
        won.ShowIn(InventoryRewards.Node, 150).ForEach(image => image.SetForceAmountTextWithAmount());
        OpenPanel(InventoryPanel);
    }

    public void OnChestClicked() => OpenPanel(LevelBar.GrandPrizePanel);

    public void OnClosePanelClicked()
    {
        foreach (var part in (Node[])[InventoryPanel, LevelBar.GrandPrizePanel, ClosePanelButton.Node])
            part.SetActive(false);
    }

    protected override void ShowForm()
    {
        EventBus<RecurringEvent.EventMainPopupOpened>.Raise(new(Handler.ID));
        BunnyInfoText.Text = Handler.Text("key_main_popup_bunny_reward");
        PlusIcon.SetActive(Handler.HasOffer);
        LevelBar.Initialize(Trick);
        ShowSticks();
        CreateLevel(isInit: true).Forget();
    }

    /// <summary>The player may go on after the time is up; only the clock tells.</summary>
    protected override void Paint(long remainingTime)
    {
        if (remainingTime < 0)
            Countdown.ArrangeFinished();
        else
            base.Paint(remainingTime);
    }

    protected override bool IsCloseOnFinishEventOnUpdateTick(FeatureEndType featureEndType) => false;

    /// <summary>All that was won is shown together. After the last bunny the way leads home, where the next round or the farewell waits.</summary>
    protected override void ActiveClose()
    {
        var goesHome = Trick.IsCycleCompleted && PopupManager.IsGameplayActive;
        Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        PopupManager.DismissPopupPreventAutoPopup(this);
        Trick.ShowRewardsArea(() =>
        {
            if (goesHome)
                EventBus<CanvasEvent.OpenMainMeta>.Raise(new());
        });
    }

    private void OpenPanel(Node panel)
    {
        SoundHapticRaiser.Raise(CustomHapticController.Haptics.ButtonPress);
        ClosePanelButton.Node.SetActive(true);
        panel.SetActive(true);
        panel.KillTweens();
        AnimationLoop.Named("PopIn").StartAnim(panel);
    }

    private void ShowSticks() => StickCountText.Text = $"{Trick.GetEventCurrencyAmount()}";

    private void OfferSticksIfNoneIsLeft()
    {
        if (!Trick.HaveEventCurrency())
            Handler.Offer(SpecialOfferTriggerType.NoCurrencyTriggerAuto);
    }

    private static void Shake(Node node)
    {
        node.KillTweens();
        AnimationLoop.Named("Punch").StartAnim(node);
    }
}
