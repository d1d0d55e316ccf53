namespace RibbonRoom;

/// <summary>The state of a racer in the popup: as the player last saw it, and as it is now.</summary>
public sealed record RacerSnapshot(
    int ID,
    Race.RacerAppearance Appearance,
    string DisplayName,
    int Progress,
    int LastSeenProgress,
    int Rank
)
{
    /// <summary>
    /// The platform on which the racer's move starts. Platforms 0 to 9 are on the way to the goal, and 10 to 12 are the chests from bronze
    /// to gold.
    /// </summary>
    public int StartPlatformIndex { get; init; }
    public int EndPlatformIndex { get; init; }

    /// <summary>The racer's place on the platform before the move: 0 for the best racer there.</summary>
    public int StartSlot { get; set; }
    public int EndSlot { get; set; }

    /// <summary>Returns the portrait that the player has chosen, or the face of a rival.</summary>
    public Sprite? FindFaceSprite()
    {
        if (ID > 0)
            return Sprite.Get($"events/pool/rival-{(int)Appearance}");
        var portraitId = CurrentGame.Player?.User.AvatarEntity?.SelectedAvatarIconID;
        return portraitId == null ? null : MasterController.Instance.AvatarPortraitController.GetPortrait(portraitId).Sprite;
    }

    public bool HasChangedPlatform => StartPlatformIndex != EndPlatformIndex;

    public bool HasProgressed => Progress != LastSeenProgress;
}

/// <summary>A copy of the race's state for the popup, which stays the same while the race goes on.</summary>
public sealed class RaceSnapshot
{
    public const int PlatformCountBeforeChests = 10,
        GoldChestPlatformIndex = PlatformCountBeforeChests + 2;

    public RaceSnapshot(Race race, int goal)
    {
        Racers = [.. race.RacersByRank.Select((racer, i) => CreateRacerSnapshot(racer, rank: i + 1, goal)).OrderBy(racer => racer.ID)];
        for (var platform = 0; platform <= GoldChestPlatformIndex; platform++)
            AssignSlotsOnPlatform(platform);
    }

    /// <summary>The racers, sorted by id. The player is the first.</summary>
    public IReadOnlyList<RacerSnapshot> Racers { get; }

    public bool HasUnseenMoves => Racers.Any(racer => racer.HasProgressed);

    public IEnumerable<RacerSnapshot> RacersInMoveOrder =>
        Racers.OrderByDescending(racer => racer.EndPlatformIndex).ThenByDescending(racer => racer.Progress);

    public static int GetPlatformIndex(int progress, int rank, int goalPoints)
    {
        if (progress >= goalPoints && rank is >= 1 and <= Race.ChestCount)
            return GoldChestPlatformIndex + 1 - rank;
        var tenth = goalPoints / PlatformCountBeforeChests;
        return tenth == 0 ? 0 : Math.Min(PlatformCountBeforeChests - 1, progress / tenth);
    }

    /// <summary>Returns the index of the chest on a platform, from 0 for gold to 2 for bronze.</summary>
    public static int GetChestIndexOfPlatform(int platformIndex) => GoldChestPlatformIndex - platformIndex;

    private static RacerSnapshot CreateRacerSnapshot(IRacer racer, int rank, int goalPoints) =>
        new(racer.ID, racer.Appearance, racer.DisplayName, racer.Progress, racer.LastSeenProgress, rank)
        {
            StartPlatformIndex = GetPlatformIndex(racer.LastSeenProgress, racer.WonChestRank, goalPoints),
            EndPlatformIndex = GetPlatformIndex(racer.Progress, racer.WonChestRank, goalPoints),
        };

    /// <summary>Assigns the slots on a platform. Racers who stay keep their slot.</summary>
    private void AssignSlotsOnPlatform(int platformIndex)
    {
        const int playerId = 0;
        var playerThenByRank = Racers.OrderByDescending(racer => racer.ID == playerId).ThenBy(racer => racer.Rank).ToList();
        foreach (var (slot, racer) in playerThenByRank.Where(racer => racer.EndPlatformIndex == platformIndex).Index())
            racer.EndSlot = slot;
        AssignStartSlots(playerThenByRank.FindAll(racer => racer.StartPlatformIndex == platformIndex));
    }

    private void AssignStartSlots(List<RacerSnapshot> startingHere)
    {
        var staying = startingHere.FindAll(racer => !racer.HasChangedPlatform);
        foreach (var racer in staying)
            racer.StartSlot = racer.EndSlot;

        var leaving = startingHere.FindAll(racer => racer.HasChangedPlatform);
        var freeSlots = Enumerable.Range(0, Racers.Count).Except(staying.Select(racer => racer.StartSlot)).ToList();
        foreach (var (i, racer) in leaving.Index())
            racer.StartSlot = freeSlots[i];
    }
}
