namespace RibbonRoom;

/// <summary>Five planes climb the sky, each in its own lane. The trophies hang before the three that lead.</summary>
public sealed class AirRaceMainPopup : RaceMainPopup
{
    private const float Lane = 212,
        BubbleShift = 150;

    public Node PlaneParent = null!;
    public Label RoundText = null!;

    /// <summary>Of which only the heights matter: the start, the finish, and where a plane rests behind it.</summary>
    public Node RaceStartPosition = null!,
        RaceEndPosition = null!,
        AfterRaceEndPosition = null!;

    /// <summary>Seconds of a flight that gains nothing, and of one from the start to the finish.</summary>
    public float PlaneAnimationDurationMin = 0.8f,
        PlaneAnimationDurationMax = 2.6f;

    /// <summary>From that share of a winner's flight on, her trophy fades out of her way.</summary>
    public float HideTrophyTime = 0.7f;

    private readonly List<AirRacePlaneView> _planes = [];

    protected override Node Track => PlaneParent;

    private float Goal => Handler.GetReward(_sprint)!.NeededPoint;

    /// <summary>The event may have moved on while its planes still fly.</summary>
    private int _sprint;

    protected override void ShowSprint(int number) => RoundText.Text = Handler.Text("key_round").Replace("[0]", $"{number}");

    protected override void PlaceRacers()
    {
        _sprint = Handler.Step;
        // The player flies in the middle.
        int[] lanes = [0, -2, -1, 1, 2];
        foreach (var racer in Info.Racers)
        {
            var plane = Views.Create<AirRacePlaneView>(nameof(AirRacePlaneView), PlaneParent);
            plane.Initialize(racer);
            plane.Node.AnchoredPosition = new(lanes[racer.ID] * Lane, HeightOf(racer, 0));
            _planes.Add(plane);
        }
        if (Info.Racers.All(racer => racer.Progress == 0))
            return;
        foreach (var (i, trophy) in Chests.Index())
        {
            var x = PlaneOfRank(i + 1).Node.AnchoredPosition.X;
            trophy.Node.AnchoredPosition = trophy.Node.AnchoredPosition.WithX(x);
            trophy.RewardBubbleParent.Node.AnchoredPosition = trophy.RewardBubbleParent.Node.AnchoredPosition.WithX(
                -Math.Sign(x) * BubbleShift
            );
        }
    }

    protected override Task MoveRacers()
    {
        var moving = Info.Racers.Where(racer => racer.Progress > racer.LastSeenProgress).OrderBy(racer => racer.Rank).ToList();
        var delay = GetCatchUpDelay(moving);
        return Task.WhenAll(moving.Select((racer, i) => Fly(racer, i == 0 ? 0 : delay)));
    }

    private async Task Fly(RacePin racer, float delay)
    {
        var plane = _planes[racer.ID];
        await Async.Delay(delay, Life);
        var trophy =
            racer.EndPlatformIndex < RaceViewInfo.BagelCount ? null : Chests[RaceViewInfo.GoldenRewardIndex - racer.EndPlatformIndex];
        plane.SetSmoke(true);
        SoundRaiser.Raise(SoundController.Sounds.MetaSlide);
        await Tween
            .Value(
                0,
                1,
                DurationOf(racer),
                t =>
                {
                    plane.Node.AnchoredPosition = plane.Node.AnchoredPosition.WithY(HeightOf(racer, t));
                    plane.ShowPoints(racer.LastSeenProgress + (racer.Progress - racer.LastSeenProgress) * t);
                    if (t >= HideTrophyTime)
                        trophy?.GiveWay((t - HideTrophyTime) / (1 - HideTrophyTime));
                },
                plane.Node
            )
            .With(Ease.InOutSine)
            .Wait(Life);
        plane.SetSmoke(false);
        if (trophy == null)
            return;
        plane.HidePoints();
        trophy.PlantFlag();
        if (racer.ID == 0)
            Effects.Play("Confetti", plane.Node.WorldPosition, Node);
        await Async.Delay(0.8f, Life);
    }

    /// <summary>Who was overtaken starts a little later, so that one sees it happen.</summary>
    private float GetCatchUpDelay(List<RacePin> moving)
    {
        var (best, gap) = (0f, 0f);
        foreach (var (i, racer) in moving.Index())
        foreach (var ahead in moving.Take(i).Where(ahead => ahead.LastSeenProgress <= racer.LastSeenProgress))
        {
            var lead = (racer.LastSeenProgress - ahead.LastSeenProgress) / Goal;
            if (lead * DurationOf(ahead) > best)
                (best, gap) = (lead * DurationOf(ahead), lead);
        }
        return best * (0.5f + 0.25f * Math.Clamp(1 - gap, 0, 1));
    }

    private float DurationOf(RacePin racer) =>
        float.Lerp(
            PlaneAnimationDurationMin,
            PlaneAnimationDurationMax,
            Math.Clamp((racer.Progress - racer.LastSeenProgress) / Goal, 0, 1)
        );

    private float HeightOf(RacePin racer, float flown)
    {
        var (from, to) = (HeightAt(racer.LastSeenProgress, racer.InitialPlatformIndex), HeightAt(racer.Progress, racer.EndPlatformIndex));
        return float.Lerp(from, to, flown);
    }

    private float HeightAt(int progress, int platform) =>
        platform >= RaceViewInfo.BagelCount
            ? AfterRaceEndPosition.AnchoredPosition.Y
            : float.Lerp(RaceStartPosition.AnchoredPosition.Y, RaceEndPosition.AnchoredPosition.Y, Math.Clamp(progress / Goal, 0, 1));

    private AirRacePlaneView PlaneOfRank(int rank) => _planes.Find(plane => plane.PlaneInfo.Rank == rank)!;
}
