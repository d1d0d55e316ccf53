using Box = RibbonRoom.BalanceLevelRewardConfigModel.DiscoveryBoxConfigModel.DiscoveryRewardItemModel;

namespace RibbonRoom;

/// <summary>
/// The home icon of discovery boxes, each of which contains a new item chain. It shows the progress to the next box and grants the boxes.
/// </summary>
public sealed class DiscoveryBoxHomeIcon
    : HomeIconSlot,
        IAnimatedHomeIcon,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<EntityUpdateEvents.LevelIncreased>
{
    private const string RewardReason = "level_up";

    public Label ProgressText = null!;

    private BoardEntity? _boardEntity;

    public override HomeIconAnimationOrder AnimationOrder => HomeIconAnimationOrder.CROWN;

    private static int MinPlayerLevel => DiscoveryStage.Config.StartLevel;

    private static List<Box> BoxConfigs => DiscoveryStage.Config.AvailableDiscoveryRewards;

    private UserEntity User => _boardEntity!.User;

    private List<int> ClaimedBoxSetIds => User.NewItemBoxEntity.ClaimedNewItemBoxSetIds;

    public bool ShouldPlayAnimation() =>
        _boardEntity != null && User.Level > MinPlayerLevel && DiscoveryStage.FindStageReachedByLevel(User.Level) != null;

    public void PlayAnimation(Action onFinished) =>
        IconColumns!.ScrollToIconAnimated(this, () => FlyingHomeBadge.FlyToIcon(nameof(FlyingHomeBadge), ButtonNode, $"{User.Level}", () =>
            {
                UpdateProgressText(DiscoveryStage.FindStageReachedByLevel(User.Level), User.Level);
                onFinished();
            }));

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _boardEntity = e.BoardEntity;
        UpdateIcon(User.Level);
    }

    public void OnEvent(EntityUpdateEvents.LevelIncreased e)
    {
        if (e.EventEntity == null && !IsVisible())
            UpdateIcon(e.NewLevel);
    }

    /// <summary>Grants the boxes of earlier levels that the player never received and still needs.</summary>
    public List<ItemInfo> GrantMissedBoxes()
    {
        var missed = MarkMissedBoxesAsClaimed();
        foreach (var box in missed)
            User.AddWonItem(box.SetID, box.Level, RewardReason);
        if (missed.Count > 0)
            EventBusRaiser.SaveBoard();
        return missed;
    }

    /// <summary>Grants the box of the player's level or, before the first box, opens the introduction.</summary>
    /// <returns>True if a popup was opened.</returns>
    public bool TryOpenDiscoveryBoxPopup(bool openAutoPopups)
    {
        if (_boardEntity == null)
            return false;
        var boxOfLevel = BoxConfigs.Find(box => box.RewardLevel == User.Level);
        if (boxOfLevel != null && !ClaimedBoxSetIds.Contains(boxOfLevel.ItemSetID))
        {
            GrantBoxAndOpenPopup(boxOfLevel);
            return true;
        }
        var isIntroductionDue = User.Level == MinPlayerLevel + 1 && !User.NewItemBoxEntity.FirstShow;
        if (isIntroductionDue && DiscoveryStage.FindStageAfterLevel(User.Level) != null)
        {
            OpenIntroductionPopup();
            return true;
        }
        if (openAutoPopups)
            UpdateIcon(User.Level);
        return false;
    }

    private void GrantBoxAndOpenPopup(Box box)
    {
        User.AddWonItem(box.ItemSetID, box.ItemLevel, RewardReason);
        ClaimedBoxSetIds.Add(box.ItemSetID);
        PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize(isBoxEarned: true), isAutomatic: true);
        EventBusRaiser.SaveBoard();
    }

    private void OpenIntroductionPopup()
    {
        User.NewItemBoxEntity.FirstShow = true;
        PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize(isIntroduction: true), isAutomatic: true);
        EventBusRaiser.SaveBoard();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize());
    }

    /// <summary>
    /// Returns the boxes that the player has missed and still needs. Every missed box is marked as claimed, so that it is checked only
    /// once.
    /// </summary>
    private List<ItemInfo> MarkMissedBoxesAsClaimed()
    {
        List<ItemInfo> missedBoxes = [];
        if (_boardEntity == null)
            return missedBoxes;
        foreach (var entry in BoxConfigs)
        {
            if (entry.RewardLevel >= User.Level || ClaimedBoxSetIds.Contains(entry.ItemSetID))
                continue;
            if (CurrentGame.MainBoardData.GetExactItemData(entry.ItemSetID, 1) is not BoardItemPerishableSpawner box)
                continue;
            ClaimedBoxSetIds.Add(entry.ItemSetID);
            var isStillNeeded = box.GetSpawnedItems().Exists(content => !OwnsSpawnerOfSet(content.itemData.SetID));
            if (isStillNeeded)
                missedBoxes.Add(new(entry.ItemSetID, 1));
        }
        return missedBoxes;
    }

    private bool OwnsSpawnerOfSet(int setID)
    {
        var ownedItems = _boardEntity!
            .Positions.Select(position => position.Item)
            .Concat(_boardEntity.Inventory.InventoryItems)
            .Concat(_boardEntity.Inventory.GetShelvedSpawners())
            .OfType<ItemEntity>();
        return ownedItems
            .Select(item => CurrentGame.MainBoardData.GetExactItemData(item.ToItemInfo(), skipWarning: true))
            .Any(data => data != null && data.SetID == setID && data.CanSpawn());
    }

    private void UpdateIcon(int level)
    {
        var stage = level >= MinPlayerLevel ? DiscoveryStage.FindStageAfterLevel(level) : null;
        UpdateProgressText(stage, level);
        SetVisible(stage != null);
    }

    private void UpdateProgressText(DiscoveryStage? stage, int level)
    {
        if (stage != null)
            ProgressText.Text = $"{level - stage.PlayerLevelAtStart}/{stage.LevelCount}";
    }
}
