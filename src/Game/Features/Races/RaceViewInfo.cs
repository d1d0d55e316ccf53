namespace RibbonRoom;

/// <summary>A racer as the popup shows it: where the player last saw it, and where it is now.</summary>
public sealed record RacePin(int ID, Race.VisualName Name, string NameText, int Progress, int LastSeenProgress, int Rank)
{
    /// <summary>0 to 9 are the stations on the way, 10 to 12 the chests from bronze to gold.</summary>
    public int InitialPlatformIndex { get; init; }
    public int EndPlatformIndex { get; init; }

    /// <summary>The place on the platform. 0 is the best.</summary>
    public int InitialTargetTransformIndex { get; set; }
    public int EndTargetTransformIndex { get; set; }

    /// <summary>The player wears her own portrait.</summary>
    public Sprite? GetFace() =>
        ID > 0 ? Sprite.Get($"events/pool/rival-{(int)Name}")
        : CurrentGame.Player?.User.AvatarEntity?.SelectedAvatarIconID is { } id
            ? MasterController.Instance.AvatarPortraitController.GetCachedPortrait(id).PortraitSprite
        : null;

    public bool IsJumpAnimate => InitialPlatformIndex != EndPlatformIndex;

    public bool IsProgressAnimate => Progress != LastSeenProgress;
}

/// <summary>The race as the popup shows it, whatever becomes of it meanwhile.</summary>
public sealed class RaceViewInfo
{
    public const int BagelCount = 10,
        GoldenRewardIndex = BagelCount + 2;

    public RaceViewInfo(Race race, int goal)
    {
        Racers =
        [
            .. race
                .SortedRacers.Select(
                    (racer, i) =>
                        new RacePin(racer.ID, racer.Visual, racer.NameText, racer.Progress, racer.LastSeenProgress, i + 1)
                        {
                            InitialPlatformIndex = DeterminePlatformIndex(racer.LastSeenProgress, racer.Rank, goal),
                            EndPlatformIndex = DeterminePlatformIndex(racer.Progress, racer.Rank, goal),
                        }
                )
                .OrderBy(pin => pin.ID),
        ];
        for (var platform = 0; platform <= GoldenRewardIndex; platform++)
            AssignTargetTransformIndexes(platform);
    }

    /// <summary>By their numbers: the player is the first.</summary>
    public IReadOnlyList<RacePin> Racers { get; }

    public bool HasAnimation => Racers.Any(pin => pin.IsProgressAnimate);

    /// <summary>Who is furthest ahead moves first.</summary>
    public IEnumerable<RacePin> InOrderOfMoves =>
        Racers.OrderByDescending(pin => pin.EndPlatformIndex).ThenByDescending(pin => pin.Progress);

    public static int DeterminePlatformIndex(int progress, int rank, int goal)
    {
        if (progress >= goal && rank is >= 1 and <= Race.CHEST_REWARD_COUNT)
            return GoldenRewardIndex + 1 - rank;
        var tenth = goal / BagelCount;
        return tenth == 0 ? 0 : Math.Min(BagelCount - 1, progress / tenth);
    }

    /// <summary>Who stays keeps her place; who is about to leave stands on one that is free until then.</summary>
    private void AssignTargetTransformIndexes(int platform)
    {
        var order = Racers.OrderBy(pin => pin.ID == 0 ? 0 : pin.Rank).ToList();
        foreach (var (place, pin) in order.Where(pin => pin.EndPlatformIndex == platform).Index())
            pin.EndTargetTransformIndex = place;
        var here = order.Where(pin => pin.InitialPlatformIndex == platform).ToList();
        var stay = here.Where(pin => !pin.IsJumpAnimate).ToList();
        stay.ForEach(pin => pin.InitialTargetTransformIndex = pin.EndTargetTransformIndex);
        var free = Enumerable.Range(0, Racers.Count).Except(stay.Select(pin => pin.InitialTargetTransformIndex));
        foreach (var (pin, place) in here.Except(stay).Zip(free))
            pin.InitialTargetTransformIndex = place;
    }
}
