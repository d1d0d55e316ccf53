namespace RibbonRoom;

/// <summary>
/// Adds letter boxes to the rewards of the first level-ups, until the first special task is completed. The player merges the letter boxes
/// into the spawner for that task.
/// </summary>
public class LetterBoxItemRewardHandler
{
    private const int FirstSpecialTaskId = 1;
    private const int LetterBoxCellIndex = 50;
    private const int LetterBoxUnlockPlayerLevel = 2;

    private static readonly Coordinate LetterBoxCoordinate = new(6, 2);

    // The level-up rewards to which a letter box was added, by the original reward in the level table.
    private readonly Dictionary<LevelUpReward, LevelUpReward> _rewardsWithLetterBoxByOriginalReward = [];
    private BoardController? _board;
    private bool _isFirstSpecialTaskActive;

    /// <summary>
    /// Returns the item level of the letter box that this level-up grants, or -1 for none. <paramref name="reachableItemLevel"/> is the
    /// level that the player would reach by merging all letter boxes.
    /// </summary>
    public static int GetItemLevelOfNextLetterBox(int reachableItemLevel, int playerLevel) =>
        (reachableItemLevel, playerLevel) switch
        {
            (0, >= 2) => Math.Min(playerLevel, 4),
            (1, 1) => 1,
            (2, 2) => 2,
            (3, 4) => 3,
            _ => -1,
        };

    public void Initialize(BoardController boardController)
    {
        _board = boardController;
        var player = boardController.PlayerSave;
        _isFirstSpecialTaskActive = player.BoardTask.SpecialTaskEntity?.ActiveTaskID == FirstSpecialTaskId;
        if (_isFirstSpecialTaskActive && player.User.Level <= 1)
            AddFirstLetterBoxToBoard(player.Positions);
    }

    private static void AddFirstLetterBoxToBoard(List<BoardPositionEntity> positions)
    {
        if (positions.Count > LetterBoxCellIndex)
            positions[LetterBoxCellIndex].Cell = new BoardCellEntity(
                unlockLevel: LetterBoxUnlockPlayerLevel,
                boardIndex: LetterBoxCoordinate,
                lockedItemLevel: 1,
                lockedItemSetID: ItemSetIDs.LetterBox,
                isItemLocked: true,
                isItemBoxed: false
            );
    }

    /// <summary>True if the player merges the spawner of this special task from letter boxes, instead of getting it at once.</summary>
    public static bool DoLetterBoxesMergeIntoSpawnerOfTask(int specialTaskId) => specialTaskId <= FirstSpecialTaskId;

    public void OnActiveSpecialTaskChanged(int specialTaskId) => _isFirstSpecialTaskActive = specialTaskId == FirstSpecialTaskId;

    public bool TryAddLetterBoxToLevelReward(int playerLevel, LevelTableRow levelRow)
    {
        if (!_isFirstSpecialTaskActive || !_board.IsAlive())
            return false;
        var rewardWithLetterBox = GetOrCreateRewardWithLetterBox(levelRow.LevelUpReward, _board, playerLevel);
        if (rewardWithLetterBox == null)
            return false;
        levelRow.LevelUpReward = rewardWithLetterBox;
        return true;
    }

    private LevelUpReward? GetOrCreateRewardWithLetterBox(LevelUpReward originalReward, BoardController board, int playerLevel)
    {
        if (_rewardsWithLetterBoxByOriginalReward.TryGetValue(originalReward, out var existingReward))
            return existingReward;
        var letterBox = CreateNextLetterBoxReward(board, playerLevel);
        if (letterBox == null)
            return null;
        var newReward = originalReward.CopyWithExtraItem(letterBox);
        _rewardsWithLetterBoxByOriginalReward[originalReward] = newReward;
        return newReward;
    }

    private static LevelUpItemReward? CreateNextLetterBoxReward(BoardController board, int playerLevel)
    {
        int totalMergeLevel = (int)MathF.Floor(board.TaskFlights.GetLevelIfAllItemsWereMerged(ItemSetIDs.LetterBox));
        int itemLevel = GetItemLevelOfNextLetterBox(totalMergeLevel, playerLevel);
        if (itemLevel < 0)
            return null;
        return new()
        {
            ItemSet = ItemSetIDs.LetterBox,
            ItemLevel = itemLevel,
            Amount = 1,
        };
    }
}
