namespace RibbonRoom;

/// <summary>
/// Adds letter boxes to early level-up rewards, until the first special task is completed. They merge into the spawner of that task.
/// </summary>
public class LetterBoxSupply
{
    private const int LetterBoxCellIndex = 50;
    private const int LetterBoxUnlockPlayerLevel = 2;

    // The key is the original reward in the level table. If the table is loaded again, for example after a change of language, the rewards
    // are created again too.
    private readonly Dictionary<LevelUpReward, LevelUpReward> _rewardsWithLetterBox = [];
    private BoardController? _board;
    private bool _isFirstSpecialTask;

    /// <summary>
    /// Returns the item level of the letter box for this level-up, or -1 for none. It depends on the total merge level of the letter boxes
    /// that the player has.
    /// </summary>
    public static int GetNeededLetterBoxLevel(int totalMergeLevel, int playerLevel) =>
        (totalMergeLevel, playerLevel) switch
        {
            (0, >= 2) => Math.Min(playerLevel, 4),
            (1, 1) => 1,
            (2, 2) => 2,
            (3, 4) => 3,
            _ => -1,
        };

    public void InitializeBoard(BoardController boardController)
    {
        _board = boardController;
        var board = boardController.BoardEntity;
        SetActiveSpecialTask(board.BoardTask.SpecialTaskEntity?.ActiveTaskID ?? 0);
        if (_isFirstSpecialTask && board.User.Level <= 1 && board.Positions.Count > LetterBoxCellIndex)
            board.Positions[LetterBoxCellIndex].Cell = new CellEntity(
                unlockLevel: LetterBoxUnlockPlayerLevel,
                boardIndex: new Coordinate(6, 2),
                lockedItemLevel: 1,
                lockedItemSetID: ItemSetIDs.LetterBox,
                isItemLocked: true,
                isItemBoxed: false
            );
    }

    public void SetActiveSpecialTask(int specialTaskId) => _isFirstSpecialTask = specialTaskId == 1;

    public bool TryAddLetterBoxToLevelReward(int playerLevel, LevelItem levelItem)
    {
        if (!_isFirstSpecialTask || !_board.IsAlive())
            return false;
        if (!_rewardsWithLetterBox.TryGetValue(levelItem.LevelUpReward, out var rewardWithLetterBox))
        {
            int totalMergeLevel = (int)MathF.Floor(_board.GetReachableMergeLevel(ItemSetIDs.LetterBox));
            int letterBoxLevel = GetNeededLetterBoxLevel(totalMergeLevel, playerLevel);
            if (letterBoxLevel < 0)
                return false;
            var letterBox = new RegularReward
            {
                ItemSet = ItemSetIDs.LetterBox,
                ItemLevel = letterBoxLevel,
                Amount = 1,
            };
            rewardWithLetterBox = levelItem.LevelUpReward.CopyWithExtraItem(letterBox);
            _rewardsWithLetterBox[levelItem.LevelUpReward] = rewardWithLetterBox;
        }
        levelItem.LevelUpReward = rewardWithLetterBox;
        return true;
    }
}
