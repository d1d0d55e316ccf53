/*
 * Counts the player's levels towards the next discovery box on a home icon, and grants boxes that
 * are due now or were missed earlier. The board event supplies the board entity from which the
 * user and the claimed set ids are read; until then the granting methods grant nothing. A player
 * level-up refreshes a hidden icon at once, while a shown one keeps its old count until the badge
 * sent by Animate lands. Claimed set ids keep a box from being granted twice.
 */
using Box = RibbonRoom.BalanceLevelRewardConfigModel.DiscoveryBoxConfigModel.DiscoveryRewardItemModel;

namespace RibbonRoom;

/// <summary>The home icon that counts the levels to the next box with a new chain in it, and hands the boxes out.</summary>
public sealed class DiscoveryBoxButtonController
    : BaseHomeIconOuter,
        IAnimatedHomeIcon,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>
{
    private const string Trigger = "level_up";

    public Label NewItemButtonProgress = null!;

    private BoardEntity? _boardEntity;

    public override FeatureIconType IconType => FeatureIconType.CROWN;

    private static int StartLevel => DiscoveryStage.Config.StartLevel;

    private static List<Box> Boxes => DiscoveryStage.Config.DiscoveryRewardListGetter;

    private UserEntity User => _boardEntity!.User;

    private List<int> Claimed => User.NewItemBoxEntity.ClaimedNewItemBoxSetIds;

    /// <summary>
    /// Needs a level above StartLevel, whereas Arrange can already show the icon at StartLevel
    /// itself.
    /// </summary>
    public bool IsValidToPlay() => _boardEntity != null && User.Level > StartLevel && DiscoveryStage.Reaching(User.Level) != null;

    public void Animate(Action callback) =>
        HomeIconGridController!.FocusWithAnimation(this, () =>
            FlyingHomeBadge.Create(nameof(FlyingHomeBadge), ButtonRectTransform, $"{User.Level}", () =>
            {
                // Reaching, not After, picks the stage here, so the count belongs to the stage
                // this level-up advanced. The callback follows the new text.
                SetDiscoveryBoxProgress(DiscoveryStage.Reaching(User.Level), User.Level);
                callback();
            })
        );

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        _boardEntity = e.BoardEntity;
        Arrange(User.Level);
    }

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e)
    {
        // Event levels are ignored. A visible icon is left alone too, or its count would change
        // before the badge arrives.
        if (e.EventEntity == null && !IsButtonComponentEnabled())
            Arrange(e.NewLevel);
    }

    /// <summary>Grants the boxes of earlier levels that the player never got and still needs.</summary>
    public List<ItemInfo> TakeMissedBoxes()
    {
        // These boxes are already marked as claimed when the list comes back, so a second call
        // does not grant them again.
        var missed = GetRewardsToAdd();
        foreach (var box in missed)
            User.Win(box.SetID, box.Level, Trigger);
        if (missed.Count > 0)
            EventBusRaiser.SaveBoard();
        return missed;
    }

    /// <summary>Grants the box of the player's level, or introduces the boxes.</summary>
    /// <returns>Whether a popup opened.</returns>
    public bool OpenNewItemPopupIfAvailable(bool openAutoPopups)
    {
        if (_boardEntity == null)
            return false;
        // A box for exactly this level takes precedence over the introduction. Boxes of lower
        // levels are left to TakeMissedBoxes.
        if (Boxes.Find(entry => entry.RewardLevel == User.Level) is { } due && !Claimed.Contains(due.ItemSetID))
        {
            User.Win(due.ItemSetID, due.ItemLevel, Trigger);
            Claimed.Add(due.ItemSetID);
            PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize(levelUp: true), byItself: true);
        }
        else if (User.Level == StartLevel + 1 && !User.NewItemBoxEntity.FirstShow && DiscoveryStage.After(User.Level) != null)
        {
            // Set before the save below, so that the introduction does not open again.
            User.NewItemBoxEntity.FirstShow = true;
            PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize(firstShow: true), byItself: true);
        }
        else
        {
            if (openAutoPopups)
                Arrange(User.Level);
            return false;
        }

        EventBusRaiser.SaveBoard();
        return true;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize());
    }

    /// <summary>Each box is looked at only once.</summary>
    private List<ItemInfo> GetRewardsToAdd()
    {
        List<ItemInfo> missed = [];
        // The filter runs lazily, entry by entry, so a set id claimed in the loop is also skipped
        // if it occurs again later in the list.
        foreach (
            var entry in Boxes.Where(entry => _boardEntity != null && entry.RewardLevel < User.Level && !Claimed.Contains(entry.ItemSetID))
        )
        {
            // An entry without perishable spawner data is skipped before it is marked, so it is
            // looked at again on the next call.
            if (CurrentGame.MainBoard.GetExactItemData(entry.ItemSetID, 1) is not BoardItemPerishableSpawner box)
                continue;
            Claimed.Add(entry.ItemSetID);
            // One content item whose spawner the player lacks is enough to grant the box.
            // Otherwise it stays claimed without being granted.
            if (box.GetSpawnedItems().Exists(content => !OwnsSpawnerOf(content.itemData.SetID)))
                missed.Add(new(entry.ItemSetID, 1));
        }
        return missed;
    }

    /// <summary>
    /// Searches the board, the inventory and the spawner inventory. An item of the right set counts
    /// only if its own level can spawn.
    /// </summary>
    private bool OwnsSpawnerOf(int setID) =>
        _boardEntity!
            .Positions.Select(position => position.Item)
            .Concat(_boardEntity.Inventory.InventoryItems)
            .Concat(_boardEntity.Inventory.GetSpawnerInventoryItemEntities())
            .Any(item =>
                item != null
                && CurrentGame.MainBoard.GetExactItemData(item.ToItemInfo(), skipWarning: true) is { } data
                && data.SetID == setID
                && data.CanSpawn()
            );

    private void Arrange(int level)
    {
        var stage = level >= StartLevel ? DiscoveryStage.After(level) : null;
        SetDiscoveryBoxProgress(stage, level);
        SetShown(stage != null);
    }

    private void SetDiscoveryBoxProgress(DiscoveryStage? stage, int level)
    {
        // With From 5 and Length 4, level 7 gives "2/4". Without a stage the old text stays.
        if (stage != null)
            NewItemButtonProgress.Text = $"{level - stage.From}/{stage.Length}";
    }
}
