using DiscoveryBoxConfig = RibbonRoom.LevelRewardsConfig.DiscoveryBoxesConfig.DiscoveryBoxConfig;

namespace RibbonRoom;

/// <summary>
/// The home icon of discovery boxes, each of which contains the first items for a new kind of spawner. It also grants the boxes.
/// </summary>
public sealed class DiscoveryBoxHomeIcon
    : HomeIconWithHideableContent,
        IAnimatedHomeIcon,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>
{
    private const string RewardReasonForAnalytics = "level_up";

    public Label ProgressText = null!;

    private PlayerSave? _playerSave;

    public override AnimatedHomeIconType AnimatedIconType => AnimatedHomeIconType.CROWN;

    private static int MinPlayerLevel => DiscoveryBoxLevelRange.BoxesConfig.StartLevel;

    private static List<DiscoveryBoxConfig> DiscoveryBoxConfigs => DiscoveryBoxLevelRange.BoxesConfig.BoxConfigsAvailableToPlayer;

    private UserEntity User => _playerSave!.User;

    private List<int> ItemSetIdsOfClaimedBoxes => User.NewItemBoxEntity.ClaimedNewItemBoxSetIds;

    public bool DidLastPlayerLevelCountTowardsBox =>
        _playerSave != null && User.Level > MinPlayerLevel && DiscoveryBoxLevelRange.FindRangeOfPreviousPlayerLevel(User.Level) != null;

    public bool ShouldPlayIconAnimation() => DidLastPlayerLevelCountTowardsBox;

    public void PlayIconAnimation(Action onFinished) =>
        IconColumns!.ScrollToIconAnimated(this, () =>
            BadgeFlyingToHomeIcon.FlyToIcon(nameof(BadgeFlyingToHomeIcon), ButtonNode, $"{User.Level}", () =>
            {
                UpdateProgressText(DiscoveryBoxLevelRange.FindRangeOfPreviousPlayerLevel(User.Level), User.Level);
                onFinished();
            })
        );

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _playerSave = e.PlayerSave;
        UpdateIconForPlayerLevel(User.Level);
    }

    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e)
    {
        if (e.EventEntity == null && !IsVisible())
            UpdateIconForPlayerLevel(e.NewLevel);
    }

    /// <summary>Grants the boxes of earlier levels that the player never received and still needs.</summary>
    public List<ItemInfo> GrantMissedBoxes() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var missed = MarkMissedBoxesAsClaimed();
            foreach (var box in missed)
                User.AddWonItem(box.SetID, box.Level, RewardReasonForAnalytics);
            if (missed.Count > 0)
                EventRaiser.RequestPlayerDataSave();
            return missed;
        });

    /// <summary>Grants the box that belongs to the player's level. Before the first box, opens an introduction.</summary>
    /// <returns>True if a popup was opened.</returns>
    public bool TryOpenDiscoveryBoxPopup(bool updateIconIfNoPopup)
    {
        if (_playerSave == null)
            return false;
        var boxOfLevel = DiscoveryBoxConfigs.Find(box => box.RewardLevel == User.Level);
        if (boxOfLevel != null && !ItemSetIdsOfClaimedBoxes.Contains(boxOfLevel.ItemSetID))
        {
            GrantBoxAndOpenPopup(boxOfLevel);
            return true;
        }
        var isIntroductionDue = User.Level == MinPlayerLevel + 1 && !User.NewItemBoxEntity.FirstShow;
        if (isIntroductionDue && DiscoveryBoxLevelRange.FindRangeOfPlayerLevel(User.Level) != null)
        {
            OpenIntroductionPopup();
            return true;
        }
        if (updateIconIfNoPopup)
            UpdateIconForPlayerLevel(User.Level);
        return false;
    }

    private void GrantBoxAndOpenPopup(DiscoveryBoxConfig box)
    {
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            User.AddWonItem(box.ItemSetID, box.ItemLevel, RewardReasonForAnalytics);
            ItemSetIdsOfClaimedBoxes.Add(box.ItemSetID);
        });
        OpenPopupAutomatically(popup => popup.Initialize(isBoxEarned: true));
        EventRaiser.RequestPlayerDataSave();
    }

    private void OpenIntroductionPopup()
    {
        User.NewItemBoxEntity.FirstShow = true;
        OpenPopupAutomatically(popup => popup.Initialize(isIntroduction: true));
        EventRaiser.RequestPlayerDataSave();
    }

    private static void OpenPopupAutomatically(Action<DiscoveryBoxPopup> initialize)
    {
        PopupManager.OnDiscoveryBoxOpened();
        PopupManager.Open(initialize, isAutomatic: true);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize());
    }

    /// <summary>Returns the missed boxes that the player still needs, and marks all missed boxes as claimed.</summary>
    private List<ItemInfo> MarkMissedBoxesAsClaimed()
    {
        List<ItemInfo> missedBoxes = [];
        if (_playerSave == null)
            return missedBoxes;
        foreach (var entry in DiscoveryBoxConfigs)
        {
            if (entry.RewardLevel >= User.Level || ItemSetIdsOfClaimedBoxes.Contains(entry.ItemSetID))
                continue;
            if (CurrentGame.MainBoardData.GetItemData(entry.ItemSetID, 1) is not PerishableSpawnerBoardItem box)
                continue;
            ItemSetIdsOfClaimedBoxes.Add(entry.ItemSetID);
            var isStillNeeded = box.GetSpawnableItems().Exists(content => !DoesPlayerOwnSpawner(content.Item.SetID));
            if (isStillNeeded)
                missedBoxes.Add(new(entry.ItemSetID, 1));
        }
        return missedBoxes;
    }

    private bool DoesPlayerOwnSpawner(int itemSetId) =>
        _playerSave!
            .GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.SpawnerShelf)
            .Select(item => CurrentGame.MainBoardData.GetItemData(item, skipWarning: true))
            .Any(data => data != null && data.SetID == itemSetId && data.CanSpawnItems());

    private void UpdateIconForPlayerLevel(int playerLevel)
    {
        var levelRange = playerLevel >= MinPlayerLevel ? DiscoveryBoxLevelRange.FindRangeOfPlayerLevel(playerLevel) : null;
        UpdateProgressText(levelRange, playerLevel);
        SetVisible(levelRange != null);
    }

    private void UpdateProgressText(DiscoveryBoxLevelRange? levelRange, int playerLevel)
    {
        if (levelRange != null)
            ProgressText.Text = $"{playerLevel - levelRange.FirstPlayerLevel}/{levelRange.LevelCount}";
    }
}
