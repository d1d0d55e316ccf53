namespace RibbonRoom;

/// <summary>Until the first chapter is done, the early game hands out the pieces of its spawner.</summary>
public class SpecialTaskOverrider
{
    private const int FirstPieceIndex = 50;
    private const int FirstPieceUnlockLevel = 2;

    // By the chest in the table of levels: a table that is read anew, as after a change of language, begins anew here too.
    private readonly Dictionary<LevelUpReward, LevelUpReward> _withPiece = [];
    private BoardController? _board;
    private bool _isFirstChapter;

    /// <summary>The level of the piece that a level-up should give, by the merge level of all pieces held; -1 for none.</summary>
    public static int GetNeededLevel(int heldLevel, int levelNumber) =>
        (heldLevel, levelNumber) switch
        {
            (0, >= 2) => Math.Min(levelNumber, 4),
            (1, 1) => 1,
            (2, 2) => 2,
            (3, 4) => 3,
            _ => -1,
        };

    public void Init(BoardController boardController)
    {
        _board = boardController;
        var board = boardController.BoardEntity;
        SetBehavior(board.BoardTask.SpecialTaskEntity?.ActiveTaskID ?? 0);
        if (_isFirstChapter && board.User.Level <= 1 && board.Positions.Count > FirstPieceIndex)
            board.Positions[FirstPieceIndex].Cell = new CellEntity(
                FirstPieceUnlockLevel,
                new Coordinate(6, 2),
                1,
                ItemSetIDs.LetterBox,
                isItemLocked: true,
                isItemBoxed: false
            );
    }

    public void SetBehavior(int taskID) => _isFirstChapter = taskID == 1;

    public bool TryUpdateLevelItem(int levelNumber, LevelItem levelItem)
    {
        if (!_isFirstChapter || !_board.IsAlive())
            return false;
        if (!_withPiece.TryGetValue(levelItem.LevelUpReward, out var reward))
        {
            int level = GetNeededLevel((int)MathF.Floor(_board.GetTotalMergeLevel(ItemSetIDs.LetterBox)), levelNumber);
            if (level < 0)
                return false;
            var piece = new RegularReward
            {
                ItemSet = ItemSetIDs.LetterBox,
                ItemLevel = level,
                Amount = 1,
            };
            _withPiece[levelItem.LevelUpReward] = reward = levelItem.LevelUpReward.With(piece);
        }
        levelItem.LevelUpReward = reward;
        return true;
    }
}
