/*
 * Covers locked cells with cloud pieces and parts when the required level or event step is
 * reached. Clicks on the pieces and camera changes to the gameplay camera both go through
 * OnCloudClick. If the cloud is ready, that method raises CloudDestroy with RemoveCloud as a
 * callback, so the cloud starts to part when a receiver calls it; otherwise it shows a warning.
 * Initialize has to come first, since the state checks read the board.
 */
namespace RibbonRoom;

/// <summary>
/// A cloud over locked cells. It shows the level that opens it and, once that is reached, parts at a tap or on
/// the next visit.
/// </summary>
public partial class BoardCloudItemController
    : BaseSubscriber,
        IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>,
        IEventReceiver<BoardEvent.BoosterPanelStatusChange>
{
    private const float PartingSeconds = 0.8f;

    public Node Puffs = null!;
    public Node Crown = null!;
    public Label UnlockLevelText = null!;
    public Label TapText = null!;
    public Group Group = null!;
    public AnimationLoop TapTextIdleAnimationLoop = null!;

    private BoardController _board = null!;
    private List<Coordinate> _cells = [];
    /// <summary>
    /// Set while the camera changes to the board and the cloud is ready; PartInView waits for it to
    /// clear.
    /// </summary>
    private bool _isClickable = true,
        _isBehindCurtain;

    public int UnlockLevel { get; private set; }

    /// <summary>
    /// On an event board the event's step counts instead of the player's level: at step 3 a cloud
    /// with unlock level 4 stays closed, even for a player of level 20.
    /// </summary>
    private bool IsLevelReached => (_board.EventEntity?.Step ?? _board.BoardEntity.User.Level) >= UnlockLevel;

    public void Initialize(BoardController board, int unlockLevel, List<Coordinate> cells)
    {
        (_board, UnlockLevel, _cells) = (board, unlockLevel, cells);
        Node.Name = $"BoardCloud {unlockLevel}";
        // The mean of the cell positions; it needs at least one cell.
        Node.WorldPosition = cells.Aggregate(Vector2.Zero, (sum, cell) => sum + board.GetWorldPosition(cell)) / cells.Count;
        foreach (var (corner, size) in CloudShapes.Cover(cells))
        {
            var piece = Views.Create<CloudPiece>("BoardCloudPiece", Puffs);
            piece.Show((board.GetWorldPosition(corner) + board.GetWorldPosition(corner + size - Coordinate.one)) / 2, size, OnCloudClick);
        }
        // The crown is drawn at 80 percent of its scale if the cells all share one column.
        if (cells.TrueForAll(cell => cell.x == cells[0].x))
            Crown.SetScale(Crown.Scale.X * 0.8f);
        UnlockLevelText.Text = unlockLevel.ToString();
        TapTextIdleAnimationLoop.StartAnim(TapText.Node);
        ShowState();
    }

    /// <summary>
    /// False during the choice of a booster target, whatever the level, which also hides the tap
    /// text.
    /// </summary>
    public bool IsReadyToDestroy() => _isClickable && IsLevelReached;

    public void OnCloudClick()
    {
        if (!_isClickable)
            return;
        var ready = IsReadyToDestroy();
        EventBus<BoardEvent.CloudClicked>.Raise(new());
        if (ready)
            EventBus<BoardEvent.CloudDestroy>.Raise(new(RemoveCloud, UnlockLevel));
        else
            ThrowWarning();
    }

    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        // Assigned before the click, because the click can lead to RemoveCloud, whose animation
        // has to find the flag already set.
        _isBehindCurtain = e.CurrentCamera == e.CameraController.GameplayCamera && IsReadyToDestroy();
        if (_isBehindCurtain)
            OnCloudClick();
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => _isBehindCurtain = false;

    public void OnEvent(BoardEvent.BoosterPanelStatusChange e) => _isClickable = !e.BoosterActive;

    public void RemoveCloud()
    {
        // The callback may be called more than once; after the first call BlocksPointer is false
        // and nothing more happens.
        if (!Group.BlocksPointer)
            return;
        Group.BlocksPointer = false;
        ShowState();
        PartInView().Forget();
    }

    protected override void UpdatePlayingTick() => ShowState();

    /// <summary>The cells open at once, but the cloud waits for its audience.</summary>
    private async Task PartInView()
    {
        // Without this wait the sound, the puffs and the fade would run during the camera change.
        if (_isBehindCurtain)
            await Async.Until(() => !_isBehindCurtain, Life);
        SoundRaiser.Raise(SoundController.Sounds.ChestAppearance);
        foreach (var cell in _cells)
            Effects.Play("CloudPuffs", _board.GetWorldPosition(cell));
        // The sequence is not awaited; its completion destroys the node.
        _ = Tween
            .Sequence(Node)
            .Append(Node.ScaleTo(1.15f, PartingSeconds).With(Ease.OutCubic))
            .Join(Group.Fade(0, PartingSeconds).With(Ease.InQuad))
            .OnComplete(Node.Destroy);
    }

    private void ShowState()
    {
        // The second condition keeps the text hidden while the cloud fades, when the level is
        // still reached.
        TapText.Node.Active = IsReadyToDestroy() && Group.BlocksPointer;
        Crown.Active = !IsLevelReached;
    }

    private void ThrowWarning()
    {
        // Ends the previous shake at its final rotation before the next one begins.
        Crown.KillTweens(complete: true);
        Crown.PunchRotation(8, 0.4f, 8);
        var options = WarningText.Options.DefaultValue;
        options.SizeDelta = options.SizeDelta with { X = 550 };
        _board.WarningTextFactory.ThrowWithOptions(Node.WorldPosition, Localizer.Text("key_unlocksatlevel", UnlockLevel), options);
    }
}
