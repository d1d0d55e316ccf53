namespace RibbonRoom;

/// <summary>The air race: five planes, each in its own lane, with trophies for the three leaders.</summary>
public sealed class AirRaceMainPopup : RaceMainPopup
{
    private const float PlaneLaneWidth = 212,
        RewardTooltipOffset = 150;

    public Node PlanesParent = null!;
    public Label SprintNumberText = null!;

    /// <summary>Nodes that mark the heights of the start, of the finish, and of the place where winners stay after the finish.</summary>
    public Node RaceStartPosition = null!,
        RaceEndPosition = null!,
        WinnerFinalPosition = null!;

    /// <summary>The seconds of the shortest flight, and of a flight from start to finish.</summary>
    public float MinFlightSeconds = 0.8f,
        MaxFlightSeconds = 2.6f;

    /// <summary>The fraction of a winner's flight at which the trophy in front of the plane begins to fade.</summary>
    public float FlightFractionWhereTrophyFades = 0.7f;

    private readonly List<AirRacePlaneView> _planes = [];

    protected override Node RaceTrackNode => PlanesParent;

    private float SprintGoalPoints => Handler.Progress.GetStepOrLast(_shownSprintNumber)!.NeededPoint;

    /// <summary>
    /// The number of the sprint that the popup shows. The event may already be in the next sprint while the planes still fly.
    /// </summary>
    private int _shownSprintNumber;

    protected override void ShowSprintNumber(int sprintNumber) =>
        SprintNumberText.Text = Handler.GetEventText("key_round").Replace("[0]", $"{sprintNumber}");

    protected override void PlaceRacers()
    {
        _shownSprintNumber = Handler.Progress.CurrentStepNumber;
        // The player flies in the middle lane, which has the number 0.
        int[] lanesByRacerId = [0, -2, -1, 1, 2];
        foreach (var racer in RacerPositions.Racers)
        {
            var plane = ViewFactory.Create<AirRacePlaneView>(nameof(AirRacePlaneView), PlanesParent);
            plane.Initialize(racer);
            plane.Node.AnchoredPosition = new(lanesByRacerId[racer.ID] * PlaneLaneWidth, GetPlaneY(racer, flightFraction: 0));
            _planes.Add(plane);
        }
        var hasAnyoneStarted = RacerPositions.Racers.Any(racer => racer.Points != 0);
        if (hasAnyoneStarted)
            PlaceTrophiesInLeadersLanes();
    }

    private void PlaceTrophiesInLeadersLanes()
    {
        foreach (var (i, trophy) in Chests.Index())
        {
            var laneX = FindPlaneByRank(i + 1).Node.AnchoredPosition.X;
            trophy.Node.AnchoredPosition = trophy.Node.AnchoredPosition.WithX(laneX);
            var bubble = trophy.RewardTooltip.Node;
            bubble.AnchoredPosition = bubble.AnchoredPosition.WithX(-Math.Sign(laneX) * RewardTooltipOffset);
        }
    }

    protected override Task PlayRacerMoveAnimations()
    {
        var moving = RacerPositions.Racers.Where(racer => racer.Points > racer.LastSeenPoints).OrderBy(racer => racer.Rank).ToList();
        var followerDelay = GetTakeoffDelayAfterFirstPlane(moving);
        return Task.WhenAll(moving.Select((racer, i) => FlyRacerPlane(racer, delaySeconds: i == 0 ? 0 : followerDelay)));
    }

    private async Task FlyRacerPlane(RacerSnapshot racer, float delaySeconds)
    {
        var plane = _planes.Find(plane => plane.ShownRacer.ID == racer.ID)!;
        await Async.Delay(delaySeconds, DestroyToken);
        var trophy = racer.HasWonChest ? Chests[RacerPositionsInPopup.GetChestIndexOfPlatform(racer.PlatformIndexAfterMove)] : null;
        plane.SetSmokeVisible(true);
        SoundEffects.Play(SoundController.Sounds.MetaSlide);
        await Tween.AnimateValue(0, 1, GetFlightSeconds(racer), ShowFlight, plane.Node).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);
        plane.SetSmokeVisible(false);
        if (trophy != null)
            await ShowTrophyTaken(plane, trophy, isPlayer: racer.ID == 0);

        void ShowFlight(float flightFraction)
        {
            plane.Node.AnchoredPosition = plane.Node.AnchoredPosition.WithY(GetPlaneY(racer, flightFraction));
            plane.ShowPoints(racer.LastSeenPoints + (racer.Points - racer.LastSeenPoints) * flightFraction);
            if (flightFraction >= FlightFractionWhereTrophyFades)
                trophy?.FadeOutChest((flightFraction - FlightFractionWhereTrophyFades) / (1 - FlightFractionWhereTrophyFades));
        }
    }

    private async Task ShowTrophyTaken(AirRacePlaneView plane, RaceChest trophy, bool isPlayer)
    {
        plane.HidePoints();
        trophy.ShowTakenMarker();
        if (isPlayer)
            VisualEffects.Play("Confetti", plane.Node.WorldPosition, Node);
        await Async.Delay(0.8f, DestroyToken);
    }

    /// <summary>Returns how many seconds after the first plane the others take off, so that overtaking is visible.</summary>
    private float GetTakeoffDelayAfterFirstPlane(List<RacerSnapshot> movingRacersByRank)
    {
        var catchUps = GetLeadAndSecondsOfEachOvertaking(movingRacersByRank);
        if (catchUps.Count == 0)
            return 0;
        var longestCatchUp = catchUps.MaxBy(catchUp => catchUp.Seconds);
        var closeness = Math.Clamp(1 - longestCatchUp.FormerLeadFraction, 0, 1);
        var delayPerCatchUpSecond = 0.5f + 0.25f * closeness;
        return longestCatchUp.Seconds * delayPerCatchUpSecond;
    }

    /// <summary>
    /// For each racer who overtakes another, returns the other's former lead as a fraction of the sprint, and about how many seconds it
    /// takes to catch up.
    /// </summary>
    private List<(float FormerLeadFraction, float Seconds)> GetLeadAndSecondsOfEachOvertaking(List<RacerSnapshot> movingRacersByRank)
    {
        List<(float FormerLeadFraction, float Seconds)> catchUps = [];
        foreach (var (i, overtaken) in movingRacersByRank.Index())
        {
            var racersNowAhead = movingRacersByRank.Take(i);
            var overtakers = racersNowAhead.Where(racer => racer.LastSeenPoints <= overtaken.LastSeenPoints);
            foreach (var overtaker in overtakers)
            {
                var formerLeadFraction = (overtaken.LastSeenPoints - overtaker.LastSeenPoints) / SprintGoalPoints;
                var roughSecondsToCatchUp = formerLeadFraction * GetFlightSeconds(overtaker);
                catchUps.Add((formerLeadFraction, roughSecondsToCatchUp));
            }
        }
        return catchUps;
    }

    private float GetFlightSeconds(RacerSnapshot racer)
    {
        var flightFraction = (racer.Points - racer.LastSeenPoints) / SprintGoalPoints;
        return float.Lerp(MinFlightSeconds, MaxFlightSeconds, Math.Clamp(flightFraction, 0, 1));
    }

    private float GetPlaneY(RacerSnapshot racer, float flightFraction)
    {
        var from = GetPlaneYAtPoints(racer.LastSeenPoints, racer.PlatformIndexBeforeMove);
        var to = GetPlaneYAtPoints(racer.Points, racer.PlatformIndexAfterMove);
        return float.Lerp(from, to, flightFraction);
    }

    private float GetPlaneYAtPoints(int points, int platformIndex)
    {
        if (platformIndex >= RacerPositionsInPopup.PlatformCountBeforeChests)
            return WinnerFinalPosition.AnchoredPosition.Y;
        var sprintFraction = Math.Clamp(points / SprintGoalPoints, 0, 1);
        return float.Lerp(RaceStartPosition.AnchoredPosition.Y, RaceEndPosition.AnchoredPosition.Y, sprintFraction);
    }

    private AirRacePlaneView FindPlaneByRank(int rank) => _planes.Find(plane => plane.ShownRacer.Rank == rank)!;
}
