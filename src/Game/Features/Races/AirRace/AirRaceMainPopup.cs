namespace RibbonRoom;

/// <summary>Five planes climb the sky, each in its own lane. The trophies hang before the three that lead.</summary>
public sealed class AirRaceMainPopup : RaceMainPopup
{
    private const float LaneWidth = 212,
        RewardBubbleOffset = 150;

    public Node PlanesParent = null!;
    public Label SprintNumberText = null!;

    /// <summary>Of which only the heights matter: the start, the finish, and where a plane rests behind it.</summary>
    public Node RaceStartPosition = null!,
        RaceEndPosition = null!,
        WinnerRestPosition = null!;

    /// <summary>Seconds of a flight that gains nothing, and of one from the start to the finish.</summary>
    public float MinFlightSeconds = 0.8f,
        MaxFlightSeconds = 2.6f;

    /// <summary>From that share of a winner's flight on, her trophy fades out of her way.</summary>
    public float TrophyFadeStartFraction = 0.7f;

    private readonly List<AirRacePlaneView> _planes = [];

    protected override Node TrackNode => PlanesParent;

    private float SprintGoalPoints => Handler.GetReward(_shownSprint)!.NeededPoint;

    /// <summary>The event may have moved on while its planes still fly.</summary>
    private int _shownSprint;

    protected override void ShowSprintNumber(int number) =>
        SprintNumberText.Text = Handler.GetText("key_round").Replace("[0]", $"{number}");

    protected override void PlaceRacers()
    {
        _shownSprint = Handler.Step;
        // The player flies in the middle.
        int[] lanes = [0, -2, -1, 1, 2];
        foreach (var racer in RaceSnapshot.Racers)
        {
            var plane = Views.Create<AirRacePlaneView>(nameof(AirRacePlaneView), PlanesParent);
            plane.Initialize(racer);
            plane.Node.AnchoredPosition = new(lanes[racer.ID] * LaneWidth, GetPlaneHeight(racer, 0));
            _planes.Add(plane);
        }
        if (RaceSnapshot.Racers.All(racer => racer.Progress == 0))
            return;
        foreach (var (i, trophy) in Chests.Index())
        {
            var x = FindPlaneByRank(i + 1).Node.AnchoredPosition.X;
            trophy.Node.AnchoredPosition = trophy.Node.AnchoredPosition.WithX(x);
            trophy.RewardBubbleParent.Node.AnchoredPosition = trophy.RewardBubbleParent.Node.AnchoredPosition.WithX(
                -Math.Sign(x) * RewardBubbleOffset
            );
        }
    }

    protected override Task MoveRacers()
    {
        var moving = RaceSnapshot.Racers.Where(racer => racer.Progress > racer.LastSeenProgress).OrderBy(racer => racer.Rank).ToList();
        var delay = GetOvertakenPlanesDelay(moving);
        return Task.WhenAll(moving.Select((racer, i) => FlyPlane(racer, i == 0 ? 0 : delay)));
    }

    private async Task FlyPlane(RacerSnapshot racer, float delay)
    {
        var plane = _planes[racer.ID];
        await Async.Delay(delay, DestroyToken);
        var trophy =
            racer.EndPlatformIndex < RaceSnapshot.PlatformCountBeforeChests
                ? null
                : Chests[RaceSnapshot.GoldChestPlatformIndex - racer.EndPlatformIndex];
        plane.SetSmokeVisible(true);
        SoundEffects.Play(SoundController.Sounds.MetaSlide);
        await Tween
            .AnimateValue(
                0,
                1,
                GetFlightSeconds(racer),
                t =>
                {
                    plane.Node.AnchoredPosition = plane.Node.AnchoredPosition.WithY(GetPlaneHeight(racer, t));
                    plane.ShowPoints(racer.LastSeenProgress + (racer.Progress - racer.LastSeenProgress) * t);
                    if (t >= TrophyFadeStartFraction)
                        trophy?.FadeOut((t - TrophyFadeStartFraction) / (1 - TrophyFadeStartFraction));
                },
                plane.Node
            )
            .SetEase(Ease.InOutSine)
            .WaitForEnd(DestroyToken);
        plane.SetSmokeVisible(false);
        if (trophy == null)
            return;
        plane.HidePoints();
        trophy.ShowTakenFlag();
        if (racer.ID == 0)
            Effects.Play("Confetti", plane.Node.WorldPosition, Node);
        await Async.Delay(0.8f, DestroyToken);
    }

    /// <summary>Who was overtaken starts a little later, so that one sees it happen.</summary>
    private float GetOvertakenPlanesDelay(List<RacerSnapshot> moving)
    {
        var (best, gap) = (0f, 0f);
        foreach (var (i, racer) in moving.Index())
        foreach (var ahead in moving.Take(i).Where(ahead => ahead.LastSeenProgress <= racer.LastSeenProgress))
        {
            var lead = (racer.LastSeenProgress - ahead.LastSeenProgress) / SprintGoalPoints;
            if (lead * GetFlightSeconds(ahead) > best)
                (best, gap) = (lead * GetFlightSeconds(ahead), lead);
        }
        return best * (0.5f + 0.25f * Math.Clamp(1 - gap, 0, 1));
    }

    private float GetFlightSeconds(RacerSnapshot racer) =>
        float.Lerp(MinFlightSeconds, MaxFlightSeconds, Math.Clamp((racer.Progress - racer.LastSeenProgress) / SprintGoalPoints, 0, 1));

    private float GetPlaneHeight(RacerSnapshot racer, float flightFraction)
    {
        var (from, to) = (
            GetHeightForProgress(racer.LastSeenProgress, racer.InitialPlatformIndex),
            GetHeightForProgress(racer.Progress, racer.EndPlatformIndex)
        );
        return float.Lerp(from, to, flightFraction);
    }

    private float GetHeightForProgress(int progress, int platform) =>
        platform >= RaceSnapshot.PlatformCountBeforeChests
            ? WinnerRestPosition.AnchoredPosition.Y
            : float.Lerp(
                RaceStartPosition.AnchoredPosition.Y,
                RaceEndPosition.AnchoredPosition.Y,
                Math.Clamp(progress / SprintGoalPoints, 0, 1)
            );

    private AirRacePlaneView FindPlaneByRank(int rank) => _planes.Find(plane => plane.Racer.Rank == rank)!;
}
