/*
 * Connects the buttons of the info area to actions on the board's selected item. OnStart
 * subscribes the handlers once, and each handler looks up the board and the selection at the time
 * of the click, so nothing here has to follow selection changes. Purchases go through
 * Board.Purchases, and the panels are refreshed only after one succeeds. Handlers differ in the
 * scene states they accept: those added by OnClickWithItem also work during a tutorial, while
 * selling back, jelly removal and ads need active gameplay.
 */
namespace RibbonRoom;

/// <summary>The buttons of the info area below the board, and what they do with the selected item.</summary>
public partial class SelectedItemButtons : GameComponent
{
    public Button SellButton = null!,
        InfoButton = null!,
        UndoButton = null!;
    public Button PopBubbleWithAdButton = null!,
        PopBubbleWithGemsButton = null!,
        OpenBubblePopupButton = null!;
    public Button UnlockChestButton = null!,
        SkipChestUnlockTimeWithGemsButton = null!,
        SkipChestUnlockTimeWithAdButton = null!;
    public Button RechargeSpawnerWithGemsButton = null!,
        RechargeSpawnerWithAdButton = null!,
        FreeFromJellyButton = null!;
    public SellButtonController SellButtonController = null!;
    public SelectedItemInfoController SelectedItemInfoController = null!;

    /// <summary>
    /// Read anew on each access, so handlers act on the board shown at the click. A board must be
    /// shown by then.
    /// </summary>
    private static BoardController Board => CurrentGame.ShownBoard!;

    private static bool IsBoardActive => SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE;

    private static bool IsBoardOrTutorialActive => IsBoardActive || SceneState == BoardSceneController.State.TUTORIAL;

    protected override void OnStart()
    {
        base.OnStart();
        SellButton.Clicked += SellButtonController.OnClicked;
        UndoButton.Clicked += UndoSale;
        InfoButton.Clicked += OpenItemTree;
        OnClickWithItem(OpenBubblePopupButton, item =>
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), isAutomatic: true)
        );
        // The delegate binds to the panel instance assigned now, so ChestInfoPanel has to be set
        // before OnStart runs.
        OnClickWithItem(UnlockChestButton, SelectedItemInfoController.ChestInfoPanel.StartUnlocking);
        // These share one handler, because TryEndWait receives the item itself and no word of
        // which button was clicked.
        foreach (var button in (Button[])[PopBubbleWithGemsButton, RechargeSpawnerWithGemsButton, SkipChestUnlockTimeWithGemsButton])
            OnClickWithItem(button, EndWaitForGems);
        FreeFromJellyButton.Clicked += RemoveJelly;
        PopBubbleWithAdButton.Clicked += () => OfferAd(PopBubbleWithAdButton, AnalyticsEvents.AnalyticsReasonPrefix.Bubble);
        // The loop variable is new in each round, so each handler keeps its own button. Chests
        // share the Spawner prefix with spawners here.
        foreach (var button in (Button[])[RechargeSpawnerWithAdButton, SkipChestUnlockTimeWithAdButton])
            button.Clicked += () => OfferAd(button, AnalyticsEvents.AnalyticsReasonPrefix.Spawner);
    }

    /// <summary>Runs the action on the selected item when the button is clicked.</summary>
    private static void OnClickWithItem(Button button, Action<ItemController> action) =>
        button.Clicked += () =>
        {
            // Leaves before the sound, so a click in another scene state stays silent.
            if (!IsBoardOrTutorialActive)
                return;
            SoundEffects.PlaySoundOfButtonPress();
            if (Board.Selection.SelectedItem is { } item)
                action(item);
        };

    private void UndoSale()
    {
        // Stricter than OnClickWithItem: a sale cannot be undone during a tutorial.
        if (IsBoardActive)
            Board.Sales.UndoLastSale(SellButton.Node);
    }

    private static void OpenItemTree()
    {
        if (Board.Selection.SelectedItem?.Entity is { } entity)
            ItemTreePopup.Open(entity.ToItemInfo(), entity: entity);
    }

    private void EndWaitForGems(ItemController item)
    {
        // The item's state has changed after a success, so the panels are updated at once instead
        // of at the next regular update.
        if (Board.Purchases.TryEndWait(item))
            SelectedItemInfoController.UpdatePanels();
    }

    private void RemoveJelly()
    {
        if (IsBoardActive && Board.Selection.SelectedItem is { } item && Board.Purchases.TryRemoveJelly(item))
            SelectedItemInfoController.UpdatePanels();
    }

    private static void OfferAd(Button button, AnalyticsEvents.AnalyticsReasonPrefix reasonPrefix)
    {
        if (!IsBoardActive || Board.Selection.SelectedItem is not { } item)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        // Joins prefix and item into one reason, in the form prefix_item, so that ads for
        // different items can be told apart.
        var reason = $"{reasonPrefix.Text}_{item.ToItemInfo().GetItemInCurrentChainVersion()}";
        AdController.ShowRewardedAdOrWarning(button.Node, reason, new ItemAdReward(item).Grant);
    }
}
