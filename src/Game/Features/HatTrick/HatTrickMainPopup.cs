namespace RibbonRoom;

/// <summary>The stage: shelves of hats, a cane, and the prizes that have come out so far.</summary>
public sealed partial class HatTrickMainPopup : EnergyEventMainPopup
{
    public HatTrickLevelBarInfoController LevelBar = null!;

    /// <summary>What the bunny of this level brings.</summary>
    public Label BunnyInfoText = null!;
    public Layout BunnyRewards = null!;

    /// <summary>Holds the shelves.</summary>
    public Node LevelParent = null!;
    public Figure Wand = null!;

    public Button InventoryButton = null!;
    public TapBubble InventoryPanel = null!;
    public Layout InventoryRewards = null!;

    public HatTrickPrizePanel BigRewardPanel = null!;
    public HatTrickPrizePanel GrandPrizePanel = null!;

    /// <summary>Jumps out of its hat, and home to the bar.</summary>
    public Figure BunnyIcon = null!;
    public Picture ChestIcon = null!;

    private HatTrickHandler Trick => (HatTrickHandler)Handler;

    private HatTrickAnimationData Timing => Trick.Content.AnimationData;

    protected override Node? TargetOf(TutorialIndex step) =>
        !_isLevelReady
            ? null
            : step switch
            {
                TutorialIndex.FeaturePurpose => LevelParent,
                TutorialIndex.FeatureChoice => HatOfTheLesson,
                _ => base.TargetOf(step),
            };

    public void OnInventoryButtonClicked()
    {
        if (Trick.WonPrizes is not { Count: > 0 } won)
        {
            Say("key_inventory_empty", InventoryButton.Node.WorldPosition);
            return;
        }
        SetLayoutSize(won.Count);
        InventoryRewards.Node.DestroyChildren();
        won.ShowIn(InventoryRewards.Node);
        InventoryPanel.Toggle(InventoryButton.Node);
    }

    protected override void ShowForm()
    {
        base.ShowForm();
        BunnyInfoText.Text = Handler.Text("key_main_popup_bunny_reward");
        LevelBar.Initialize(Trick);
        CreateLevel(isOpening: true).Forget();
    }

    /// <summary>All that was won is shown together. After the last bunny the way leads home, where the next round or the farewell waits.</summary>
    protected override void ActiveClose()
    {
        var goesHome = Trick.IsCycleCompleted && CurrentGame.IsBoardShown;
        Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        Close();
        Trick.ShowRewardsArea(goesHome);
    }

    /// <summary>The panel of the bag is three prizes wide at least and five at most, and then grows by rows.</summary>
    private void SetLayoutSize(int itemCount)
    {
        const int Least = 3,
            Most = 5,
            Item = 150;
        InventoryPanel.Node.SizeDelta = new(492 + (Math.Clamp(itemCount, Least, Most) - Least) * Item, 226 + (itemCount - 1) / Most * Item);
    }

    private void OfferSticksIfNoneIsLeft()
    {
        if (!Trick.HaveEventCurrency())
            Handler.Offer(SpecialOfferTriggerType.NoCurrencyTriggerAuto);
    }
}
