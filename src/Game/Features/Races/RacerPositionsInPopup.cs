namespace RibbonRoom;

/// <summary>The state of a racer in the popup: as the player last saw it, and as it is now.</summary>
public sealed record RacerSnapshot(int ID, RacerAppearance Appearance, string DisplayName, int Points, int LastSeenPoints, int Rank)
{
    /// <summary>
    /// The platform on which the racer's move starts. Platforms 0 to 9 are on the way to the goal, and 10 to 12 are the chests from bronze
    /// to gold.
    /// </summary>
    public int PlatformIndexBeforeMove { get; init; }
    public int PlatformIndexAfterMove { get; init; }

    /// <summary>The racer's place on the platform before the move: 0 for the best racer there.</summary>
    public int PlatformSlotBeforeMove { get; set; }
    public int PlatformSlotAfterMove { get; set; }

    /// <summary>Returns the portrait that the player has chosen, or the face of a rival.</summary>
    public Sprite? FindFaceSprite()
    {
        if (ID > 0)
            return Sprite.Get($"events/pool/rival-{(int)Appearance}");
        var portraitId = CurrentGame.Player?.User.AvatarEntity?.SelectedAvatarIconID;
        return portraitId == null ? null : GameRoot.Instance.AvatarPortraitController.GetPortrait(portraitId).Sprite;
    }

    public bool HasWonChest => PlatformIndexAfterMove >= RacerPositionsInPopup.PlatformCountBeforeChests;

    public bool HasMovedToAnotherPlatform => PlatformIndexBeforeMove != PlatformIndexAfterMove;

    public bool HasProgressed => Points != LastSeenPoints;
}

/// <summary>A copy of the race's state for the popup. The copy does not change while the race goes on.</summary>
public sealed class RacerPositionsInPopup
{
    public const int PlatformCountBeforeChests = 10,
        GoldChestPlatformIndex = PlatformCountBeforeChests + 2;

    public RacerPositionsInPopup(Race race, int goal)
    {
        Racers = [.. race.RacersByRank.Select((racer, i) => CreateRacerSnapshot(racer, rank: i + 1, goal)).OrderBy(racer => racer.ID)];
        for (var platform = 0; platform <= GoldChestPlatformIndex; platform++)
            AssignSlotsOnPlatform(platform);
    }

    /// <summary>The racers, sorted by id. The player is the first.</summary>
    public IReadOnlyList<RacerSnapshot> Racers { get; }

    public bool HasMovesToShow => Racers.Any(racer => racer.HasProgressed);

    public IEnumerable<RacerSnapshot> RacersInMoveOrder =>
        Racers.OrderByDescending(racer => racer.PlatformIndexAfterMove).ThenByDescending(racer => racer.Points);

    public static int GetPlatformIndexOfRacer(int points, int rankThatWonChest, int goalPoints)
    {
        if (points >= goalPoints && rankThatWonChest is >= 1 and <= Race.ChestCount)
            return GoldChestPlatformIndex + 1 - rankThatWonChest;
        var tenth = goalPoints / PlatformCountBeforeChests;
        return tenth == 0 ? 0 : Math.Min(PlatformCountBeforeChests - 1, points / tenth);
    }

    /// <summary>Returns the index of the chest on a platform, from 0 for gold to 2 for bronze.</summary>
    public static int GetChestIndexOfPlatform(int platformIndex) => GoldChestPlatformIndex - platformIndex;

    private static RacerSnapshot CreateRacerSnapshot(IRacer racer, int rank, int goalPoints) =>
        new(racer.ID, racer.Appearance, racer.DisplayName, racer.Points, racer.LastSeenPoints, rank)
        {
            PlatformIndexBeforeMove = GetPlatformIndexOfRacer(racer.LastSeenPoints, racer.RankThatWonChest, goalPoints),
            PlatformIndexAfterMove = GetPlatformIndexOfRacer(racer.Points, racer.RankThatWonChest, goalPoints),
        };

    /// <summary>
    /// Gives each racer on a platform a slot to stand on, before and after the move. Racers who stay on the platform keep their slot.
    /// </summary>
    private void AssignSlotsOnPlatform(int platformIndex)
    {
        const int playerId = 0;
        var playerThenByRank = Racers.OrderByDescending(racer => racer.ID == playerId).ThenBy(racer => racer.Rank).ToList();
        foreach (var (slot, racer) in playerThenByRank.Where(racer => racer.PlatformIndexAfterMove == platformIndex).Index())
            racer.PlatformSlotAfterMove = slot;
        AssignSlotsBeforeMove(playerThenByRank.FindAll(racer => racer.PlatformIndexBeforeMove == platformIndex));
    }

    private void AssignSlotsBeforeMove(List<RacerSnapshot> racersOnPlatform)
    {
        var staying = racersOnPlatform.FindAll(racer => !racer.HasMovedToAnotherPlatform);
        foreach (var racer in staying)
            racer.PlatformSlotBeforeMove = racer.PlatformSlotAfterMove;

        var leaving = racersOnPlatform.FindAll(racer => racer.HasMovedToAnotherPlatform);
        var freeSlots = Enumerable.Range(0, Racers.Count).Except(staying.Select(racer => racer.PlatformSlotBeforeMove)).ToList();
        foreach (var (i, racer) in leaving.Index())
            racer.PlatformSlotBeforeMove = freeSlots[i];
    }
}
