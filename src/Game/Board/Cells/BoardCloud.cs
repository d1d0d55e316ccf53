/*
 * Covers a group of locked cells with cloud pictures and removes them once the player's level is
 * high enough. A click on a piece, or a screen change to the board, leads to OnCloudClick, which
 * either asks the board to open the cloud or shows a warning. RemoveCloud then plays the
 * disappearing animation, which destroys the node at its end. Initialize must run before the other
 * methods, because they read the board and the level it stores.
 */
namespace RibbonRoom;

/// <summary>
/// A cloud that covers locked cells and shows the player level that unlocks them. From that level on, the cloud disappears when it is
/// clicked or when the board is next opened.
/// </summary>
public partial class BoardCloud
    : GameComponent,
        IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>,
        IEventReceiver<BoardEvents.BoosterTargetingChanged>
{
    private const float DisappearSeconds = 0.8f,
        CrownScaleOnNarrowCloud = 0.8f;

    public Node CloudPiecesParent = null!;
    public Node UnlockLevelCrown = null!;
    public Label UnlockLevelText = null!;
    public Label TapText = null!;
    public Group Group = null!;
    public AnimationPreset TapTextIdleAnimation = null!;

    private BoardController _board = null!;
    private List<Coordinate> _coveredCoordinates = [];
    /// <summary>
    /// Clicks are ignored while the player chooses a booster target, and the cloud does not open by
    /// itself then either, because CanOpen reads the same flag.
    /// </summary>
    private bool _isClickable = true,
        _isScreenChanging;

    public int MinPlayerLevelToOpen { get; private set; }

    /// <summary>
    /// The level itself is enough: a cloud with unlock level 5 can be opened at level 5, not at
    /// level 4.
    /// </summary>
    private bool IsMinPlayerLevelReached => _board.SavedBoard.Level >= MinPlayerLevelToOpen;

    public void Initialize(BoardController board, int unlockLevel, List<Coordinate> cells)
    {
        _board = board;
        MinPlayerLevelToOpen = unlockLevel;
        _coveredCoordinates = cells;
        Node.Name = $"BoardCloud {unlockLevel}";
        var sumOfPositions = cells.Aggregate(Vector2.Zero, (sum, cell) => sum + board.Grid.GetWorldPosition(cell));
        // The node sits at the mean of its cells' positions, where warnings also appear. The list
        // must not be empty, as the sum is divided by its count.
        Node.WorldPosition = sumOfPositions / cells.Count;
        CreateCloudPieces();
        var isOneColumnWide = cells.TrueForAll(cell => cell.x == cells[0].x);
        if (isOneColumnWide)
            UnlockLevelCrown.SetScale(UnlockLevelCrown.Scale.X * CrownScaleOnNarrowCloud);
        UnlockLevelText.Text = unlockLevel.ToString();
        TapTextIdleAnimation.StartAnimation(TapText.Node);
        UpdateCrownAndTapText();
    }

    private void CreateCloudPieces()
    {
        foreach (var (firstCell, size) in BoardCloudSplitter.SplitIntoClouds(_coveredCoordinates))
        {
            // Both corners belong to the rectangle, hence the subtraction: a first cell (2, 1)
            // with size (3, 2) ends at (4, 2), and the center lies midway between them.
            var lastCell = firstCell + size - Coordinate.one;
            var center = (_board.Grid.GetWorldPosition(firstCell) + _board.Grid.GetWorldPosition(lastCell)) / 2;
            var piece = ViewFactory.Create<BoardCloudPiece>("BoardCloudPiece", CloudPiecesParent);
            piece.Show(center, size, OnCloudClick);
        }
    }

    public bool CanOpen() => _isClickable && IsMinPlayerLevelReached;

    public void OnCloudClick()
    {
        if (!_isClickable)
            return;
        // The answer is taken before the event is raised, so receivers learn the same result that
        // decides the branch below.
        var canOpen = CanOpen();
        EventBus<BoardEvents.CloudClicked>.Raise(new(canOpen));
        if (canOpen)
            _board.OpenCloud(this);
        else
            ShowMinPlayerLevelWarning();
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e)
    {
        // The flag must be set before the click, so that a removal started by it waits until the
        // screen change is completed.
        _isScreenChanging = e.CameraOfNewScreen == e.CameraController.BoardCamera && CanOpen();
        if (_isScreenChanging)
            OnCloudClick();
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e) => _isScreenChanging = false;

    public void OnEvent(BoardEvents.BoosterTargetingChanged e) => _isClickable = !e.IsChoosingTarget;

    public void RemoveCloud()
    {
        // BlocksPointer also records whether the cloud is still there. A second call ends here, so
        // the sound and the animation are not started twice.
        if (!Group.BlocksPointer)
            return;
        Group.BlocksPointer = false;
        // Must follow the change of BlocksPointer, which hides the tap text.
        UpdateCrownAndTapText();
        AnimateDisappearingWhenVisible().FireAndForget();
    }

    /// <summary>
    /// The level is checked continually, so a level gained while the board is open shows up without
    /// an event.
    /// </summary>
    protected override void UpdateWhilePlaying() => UpdateCrownAndTapText();

    /// <summary>Called after the cells below the cloud were unlocked.</summary>
    private async Task AnimateDisappearingWhenVisible()
    {
        if (_isScreenChanging)
            await Async.WaitUntil(() => !_isScreenChanging, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.ChestAppearance);
        foreach (var cell in _coveredCoordinates)
            VisualEffects.Play("CloudPuffs", _board.Grid.GetWorldPosition(cell));
        _ = Tween
            .CreateSequence(Node)
            .Append(Node.ScaleTo(1.15f, DisappearSeconds).SetEase(Ease.OutCubic))
            .AppendInParallel(Group.Fade(0, DisappearSeconds).SetEase(Ease.InQuad))
            .OnComplete(Node.Destroy);
    }

    private void UpdateCrownAndTapText()
    {
        TapText.Node.Active = CanOpen() && Group.BlocksPointer;
        UnlockLevelCrown.Active = !IsMinPlayerLevelReached;
    }

    private void ShowMinPlayerLevelWarning()
    {
        // A running shake is completed first, so that repeated clicks do not start a new one from
        // a tilted crown.
        UnlockLevelCrown.KillTweens(complete: true);
        UnlockLevelCrown.PunchRotation(8, 0.4f, 8);
        var options = WarningText.Options.Default;
        options.Size = options.Size with { X = 550 };
        _board.WarningTextPresenter.ShowWithOptions(
            Node.WorldPosition,
            Localizer.GetText("key_unlocksatlevel", MinPlayerLevelToOpen),
            options
        );
    }
}
