namespace RibbonRoom;

/// <summary>A racer as the popup shows it: where the player last saw it, and where it is now.</summary>
public sealed record RacerSnapshot(
    int ID,
    Race.RacerAppearance Appearance,
    string DisplayName,
    int Progress,
    int LastSeenProgress,
    int Rank
)
{
    /// <summary>0 to 9 are the stations on the way, 10 to 12 the chests from bronze to gold.</summary>
    public int InitialPlatformIndex { get; init; }
    public int EndPlatformIndex { get; init; }

    /// <summary>The place on the platform. 0 is the best.</summary>
    public int InitialSlot { get; set; }
    public int EndSlot { get; set; }

    /// <summary>The player wears her own portrait.</summary>
    public Sprite? FindFaceSprite() =>
        ID > 0 ? Sprite.Get($"events/pool/rival-{(int)Appearance}")
        : CurrentGame.Player?.User.AvatarEntity?.SelectedAvatarIconID is { } id
            ? MasterController.Instance.AvatarPortraitController.GetPortrait(id).Sprite
        : null;

    public bool HasChangedPlatform => InitialPlatformIndex != EndPlatformIndex;

    public bool HasProgressed => Progress != LastSeenProgress;
}

/// <summary>The race as the popup shows it, whatever becomes of it meanwhile.</summary>
public sealed class RaceSnapshot
{
    public const int PlatformCountBeforeChests = 10,
        GoldChestPlatformIndex = PlatformCountBeforeChests + 2;

    public RaceSnapshot(Race race, int goal)
    {
        Racers =
        [
            .. race
                .SortedRacers.Select(
                    (racer, i) =>
                        new RacerSnapshot(racer.ID, racer.Appearance, racer.DisplayName, racer.Progress, racer.LastSeenProgress, i + 1)
                        {
                            InitialPlatformIndex = GetPlatformIndex(racer.LastSeenProgress, racer.ChestRank, goal),
                            EndPlatformIndex = GetPlatformIndex(racer.Progress, racer.ChestRank, goal),
                        }
                )
                .OrderBy(pin => pin.ID),
        ];
        for (var platform = 0; platform <= GoldChestPlatformIndex; platform++)
            AssignSlots(platform);
    }

    /// <summary>By their numbers: the player is the first.</summary>
    public IReadOnlyList<RacerSnapshot> Racers { get; }

    public bool HasUnseenMoves => Racers.Any(pin => pin.HasProgressed);

    /// <summary>Who is furthest ahead moves first.</summary>
    public IEnumerable<RacerSnapshot> RacersInMoveOrder =>
        Racers.OrderByDescending(pin => pin.EndPlatformIndex).ThenByDescending(pin => pin.Progress);

    public static int GetPlatformIndex(int progress, int rank, int goal)
    {
        if (progress >= goal && rank is >= 1 and <= Race.ChestCount)
            return GoldChestPlatformIndex + 1 - rank;
        var tenth = goal / PlatformCountBeforeChests;
        return tenth == 0 ? 0 : Math.Min(PlatformCountBeforeChests - 1, progress / tenth);
    }

    /// <summary>Who stays keeps her place; who is about to leave stands on one that is free until then.</summary>
    private void AssignSlots(int platform)
    {
        var order = Racers.OrderBy(pin => pin.ID == 0 ? 0 : pin.Rank).ToList();
        foreach (var (place, pin) in order.Where(pin => pin.EndPlatformIndex == platform).Index())
            pin.EndSlot = place;
        var here = order.Where(pin => pin.InitialPlatformIndex == platform).ToList();
        var stay = here.Where(pin => !pin.HasChangedPlatform).ToList();
        stay.ForEach(pin => pin.InitialSlot = pin.EndSlot);
        var free = Enumerable.Range(0, Racers.Count).Except(stay.Select(pin => pin.InitialSlot));
        foreach (var (pin, place) in here.Except(stay).Zip(free))
            pin.InitialSlot = place;
    }
}
