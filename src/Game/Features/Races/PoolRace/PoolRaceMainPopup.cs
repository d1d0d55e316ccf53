namespace RibbonRoom;

/// <summary>The pool race: ten bagels in a pool, with the chests behind them.</summary>
public sealed class PoolRaceMainPopup : RaceMainPopup
{
    private const int FirstPlatformIndex = 0;

    /// <summary>The bagels, from the start to the goal.</summary>
    public List<PoolRacePlatform> Platforms = [];

    /// <summary>The places in the water for racers who have not moved yet. The leader is in the middle.</summary>
    public List<Node> StartPositions = [];

    /// <summary>The parent of all racers, in front of the bagels.</summary>
    public Node RacersParent = null!;

    private readonly List<PoolRacerView> _racerViews = [];

    /// <summary>The racer that the player has brought to the front with a tap.</summary>
    private PoolRacerView? _racerDrawnInFront;

    protected override Node RaceTrackNode => RacersParent;

    protected override void ShowSprintNumber(int sprintNumber)
    {
        if (sprintNumber > 1)
            TitleText?.Text += $" {sprintNumber}";
    }

    protected override void PlaceRacers()
    {
        foreach (var bagel in Platforms)
            bagel.StartFloating();
        foreach (var racer in RacerPositions.Racers)
        {
            var racerView = ViewFactory.Create<PoolRacerView>(nameof(PoolRacerView), RacersParent);
            racerView.Initialize(racer, GetPositionNodeBeforeMove(racer), BringRacerToFrontOrBack);
            _racerViews.Add(racerView);
        }
        UpdateRacerDrawingOrder();
    }

    protected override Task PlayRacerMoveAnimations()
    {
        var delay = 0f;
        List<Task> moves = [];
        foreach (var racer in RacerPositions.RacersInMoveOrder.Where(racer => racer.HasProgressed))
        {
            var racerView = _racerViews.Find(view => view.ShownRacer == racer)!;
            moves.Add(MoveRacerAlongPlatforms(racerView, delay));
            if (racer.HasMovedToAnotherPlatform)
                delay += RaceContent.JumpDelayNextPin;
        }
        return Task.WhenAll(moves);
    }

    /// <summary>Moves a racer from bagel to bagel and, after the last one, to a chest.</summary>
    private async Task MoveRacerAlongPlatforms(PoolRacerView racerView, float delaySeconds)
    {
        var racer = racerView.ShownRacer;
        var path = GetPlatformsToJumpTo(racer);
        await Async.Delay(delaySeconds, DestroyToken);
        racerView.CountUpPoints(RaceContent.JumpSeconds * Math.Max(1, path.Count));
        foreach (var platform in path)
            await JumpToPlatform(racerView, platform);
        var isPlayer = racer.ID == 0;
        if (isPlayer && racer.HasWonChest)
            VisualEffects.Play("Confetti", racerView.Node.WorldPosition, Node);
        racerView.ShowRank();
    }

    private async Task JumpToPlatform(PoolRacerView racerView, int platform)
    {
        var racer = racerView.ShownRacer;
        var slot = platform == racer.PlatformIndexAfterMove ? racer.PlatformSlotAfterMove : 0;
        await racerView.JumpToNode(GetPositionNode(platform, slot), platform, slot, RaceContent.JumpSeconds);
        UpdateRacerDrawingOrder();
        if (platform < RacerPositionsInPopup.PlatformCountBeforeChests)
            Platforms[platform].PlayLandingAnimation();
        else
            Chests[RacerPositionsInPopup.GetChestIndexOfPlatform(platform)]
                .MoveChestOntoWinner(racerView.Node, PoolRacerView.WonChestOffsetY);
    }

    private static List<int> GetPlatformsToJumpTo(RacerSnapshot racer)
    {
        List<int> path = [];
        if (!racer.HasMovedToAnotherPlatform)
            return path;
        var firstPlatform = IsInWaterBeforeMove(racer) ? FirstPlatformIndex : racer.PlatformIndexBeforeMove + 1;
        var lastPlatform = Math.Min(racer.PlatformIndexAfterMove, RacerPositionsInPopup.PlatformCountBeforeChests - 1);
        for (var platform = firstPlatform; platform <= lastPlatform; platform++)
            path.Add(platform);
        if (racer.HasWonChest)
            path.Add(racer.PlatformIndexAfterMove);
        return path;
    }

    /// <summary>
    /// True if the racer is still in the water in front of the first platform. Such racers have that platform's index, which is free for
    /// this because no racer ever stops there.
    /// </summary>
    private static bool IsInWaterBeforeMove(RacerSnapshot racer) => racer.PlatformIndexBeforeMove == FirstPlatformIndex;

    /// <summary>Draws the tapped racer in front of all others. A second tap puts the racer back in the usual drawing order.</summary>
    private void BringRacerToFrontOrBack(PoolRacerView racerView)
    {
        if (_racerViews.Exists(other => other.IsJumping))
            return;
        _racerDrawnInFront = _racerDrawnInFront == racerView ? null : racerView;
        UpdateRacerDrawingOrder();
    }

    /// <summary>
    /// Draws racers on nearer platforms in front of racers further ahead, and better ranks in front of others on the same platform. Jumping
    /// racers are in front of all others.
    /// </summary>
    private void UpdateRacerDrawingOrder()
    {
        var fromBackToFront = _racerViews
            .OrderBy(view => view.IsJumping || view == _racerDrawnInFront)
            .ThenByDescending(view => view.PlatformAndSlot)
            .ToList();
        foreach (var racerView in fromBackToFront)
            racerView.Node.MoveToFront();
    }

    private Node GetPositionNodeBeforeMove(RacerSnapshot racer) =>
        IsInWaterBeforeMove(racer)
            ? StartPositions[racer.PlatformSlotBeforeMove]
            : GetPositionNode(racer.PlatformIndexBeforeMove, racer.PlatformSlotBeforeMove);

    private Node GetPositionNode(int platformIndex, int slot)
    {
        if (platformIndex < RacerPositionsInPopup.PlatformCountBeforeChests)
            return Platforms[platformIndex].GetPositionNode(slot);
        return Chests[RacerPositionsInPopup.GetChestIndexOfPlatform(platformIndex)].WinnerPosition;
    }
}

/// <summary>A floating bagel, with a place for each racer.</summary>
public sealed class PoolRacePlatform : Component
{
    public Node PlatformNode = null!;
    public Picture RipplePicture = null!;

    /// <summary>The places where racers stand on the bagel, from left to right.</summary>
    public List<Node> RacerPositions = [];

    /// <summary>
    /// Returns the node at the position of a slot. Slot 0 is in the middle, and the next slots are alternately left and right.
    /// </summary>
    public Node GetPositionNode(int slot)
    {
        var middle = RacerPositions.Count / 2;
        var aside = (slot + 1) / 2;
        return RacerPositions[slot % 2 == 1 ? middle - aside : middle + aside];
    }

    /// <summary>Starts the animations with random delays.</summary>
    public void StartFloating()
    {
        AnimationPreset.GetByName("PoolBob").StartAnimation(Node).SetDelay(Rng.PickInRangeForVisualEffect(0, 1.8f));
        AnimationPreset
            .GetByName("PoolRipple")
            .StartAnimation(RipplePicture.Node, RipplePicture)
            .SetDelay(Rng.PickInRangeForVisualEffect(0, 2.4f));
    }

    public void PlayLandingAnimation()
    {
        // Stops the animation of a previous racer's landing, which may still be tilting the bagel.
        PlatformNode.KillTweens();
        PlatformNode.Rotation = 0;
        AnimationPreset.GetByName("PoolLanding").StartAnimation(PlatformNode);
        VisualEffects.Play("PoolSplash", Node.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
    }
}
