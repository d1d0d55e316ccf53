namespace RibbonRoom;

/// <summary>The scene of the crime: a wall of tiles, what is sought behind it, and the clues that were found so far.</summary>
public sealed partial class GuessWhoMainPopup : EnergyEventMainPopup
{
    /// <summary>Walls come and go in it.</summary>
    public Node WallParent = null!;
    public Figure Hammer = null!;

    public Label CollectEvidenceText = null!;
    public Layout Evidences = null!;

    public Layout Targets = null!;
    public ProgressBar ProgressBar = null!;
    public Label CheckpointText = null!;

    /// <summary>What the wall pays, inside and on a tap.</summary>
    public Picture ChestIcon = null!;
    public TapBubble ChestPanel = null!;
    public Layout ChestRewards = null!;

    public GuessWhoEndScreenController EndScreen = null!;

    /// <summary>So many clues, or kinds of things, stand in their row at full size.</summary>
    private const float MostInRow = 5;

    private Vector2 _targetRoom;
    private GuessWhoWall _wall = null!;
    private bool _hasWon,
        _isAwaitingFinds;

    private GuessWhoHandler Case => (GuessWhoHandler)Handler;

    protected override Node? TargetOf(TutorialIndex step) =>
        IsOpening
            ? null
            : step switch
            {
                TutorialIndex.FeaturePurpose => WallParent,
                TutorialIndex.FeatureOpenOne => _wall.GetTutorialCell,
                _ => base.TargetOf(step),
            };

    public void OnChestClicked() => ChestPanel.Toggle(ChestIcon.Node.Parent!);

    public override void OnInfoClicked() => WhenFindsAreHome(base.OnInfoClicked);

    protected override void ShowForm()
    {
        base.ShowForm();
        _targetRoom = Targets.Node.SizeDelta;
        CollectEvidenceText.Text = Handler.Text("key_collect_evidence");
        for (var step = 1; step <= Handler.Rewards.Count; step++)
            Views
                .Create<GuessWhoEvidence>(nameof(GuessWhoEvidence), Evidences.Node)
                .Initialize(step, Case.GetEvidenceSprite(step), isFound: step < Handler.Step);
        FitRow(Evidences, Evidences.Node.SizeDelta);
        _wall = CreateWall();
        ShowTask();
    }

    protected override void ActiveClose() => WhenFindsAreHome(Leave);

    /// <summary>Whoever leaves, or asks for help, sees the find home first.</summary>
    private void WhenFindsAreHome(Action go)
    {
        if (_activeFoundTileAnimationCount == 0)
            go();
        else if (!_isAwaitingFinds)
            Wait().Forget();

        async Task Wait()
        {
            _isAwaitingFinds = true;
            await Async.Until(() => _activeFoundTileAnimationCount == 0, Life);
            _isAwaitingFinds = false;
            // The last find has a show of its own.
            if (!Pointer.Blocked)
                go();
        }
    }

    private void Leave()
    {
        Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        Close();
        if (!_hasWon)
            GoHomeWhenOver();
    }

    /// <summary>However the popup goes, what it has brought flies now.</summary>
    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_hasWon && MasterController.Instance is { IsMainSceneStarted: true })
            RewardLayer.Run(() => GrantedRewards.FlyKept(GoHomeWhenOver));
    }

    /// <summary>The farewell waits at home.</summary>
    private void GoHomeWhenOver()
    {
        if (Handler.EventState == EventState.Finished && CurrentGame.IsBoardShown)
            SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
    }

    private GuessWhoWall CreateWall()
    {
        var wall = Views.Create<GuessWhoWall>(nameof(GuessWhoWall), WallParent);
        wall.Initialize(Case.InitializeTileArea(), WallParent.Size, OnCellClicked);
        return wall;
    }

    /// <summary>What is sought, how much of it was found, and what it pays.</summary>
    private void ShowTask()
    {
        var area = Case.TileArea;
        Targets.Node.DestroyChildren();
        foreach (var kind in area.Items.GroupBy(item => item.ID))
            Views.Create<GuessWhoTargetTileItemView>(nameof(GuessWhoTargetTileItemView), Targets.Node).Initialize([.. kind]);
        FitRow(Targets, _targetRoom);
        ProgressBar.Initialize(area.Items.Count, area.GetCountFoundItems());
        ProgressBar.SetText();
        CheckpointText.Text = $"{Math.Min(Handler.Step, Handler.Rewards.Count)}";
        ChestRewards.Node.DestroyChildren();
        Case.WallPrizes.ShowIn(ChestRewards.Node);
    }

    private static void FitRow(Layout row, Vector2 room)
    {
        var scale = Math.Min(1, MostInRow / Math.Max(1, row.Node.ChildCount));
        row.Node.SetScale(scale);
        row.Node.SizeDelta = room / scale;
    }
}
