namespace Workbench;

/// <summary>Days of two or three sittings with everything that the game has: who plays so comes home, looks at what has a badge, and plays on.</summary>
/// <param name="isBrief">She comes once a day, for a few minutes.</param>
/// <param name="pays">She buys the starter pack, and the Gold Pass of each season.</param>
public sealed class DailyPlaySimulation(HeadlessGame game, bool isBrief = false, bool pays = false)
{
    private static readonly double[][] Hours =
    [
        [10, 20.5],
        [8, 13, 21],
    ];

    private static readonly double[][] BriefHours =
    [
        [18],
    ];

    private readonly DateTime _firstMidnight = Device.VirtualClock.Date;

    private readonly SaveAudit _audit = new(game);
    private SimulatedPlayer? _player;

    public DayLog Diary { get; } = new();

    public EventRunLog Events { get; } = new();

    public Tracks Tracks { get; } = new();

    /// <summary>The whole life in a page: each track, each level, the purse at the end of each week, and where nothing new came.</summary>
    public string Report() => $"{Tracks.Report()}\n{_player?.Diary.Report(listTasks: false)}\n{Diary.Summary()}";

    private double LongestSitting => isBrief ? 9 : 25;

    private double LongestBoardWeek => isBrief ? 1.5 : 10;

    /// <exception cref="PlayException">The game logged an error, or left the player without a way on.</exception>
    public void LiveOneDay()
    {
        var day = Diary.Days.Count;
        var midnight = _firstMidnight.AddDays(day);
        Diary.Days.Add(new(day + 1, midnight));
        Events.BeginDay(day + 1);
        var hours = isBrief ? BriefHours : Hours;
        foreach (var hour in hours[day % hours.Length])
        {
            // Now and then the power fails.
            if (_player != null && Diary.Days.Count % 2 == 0)
                _audit.Crash();
            else
                game.Close();
            Device.VirtualClock = midnight.AddHours(hour);
            game.Start();
            Diary.Listen();
            _player ??= new(game)
            {
                LeavesWithoutEnergy = true,
                SpendsGems = true,
                Pays = pays,
            };
            _player.BeginSitting();
            Sit(_player);
        }
        EndDay(Diary.Days[^1]);
    }

    private void Sit(SimulatedPlayer player)
    {
        var (start, page) = (game.PlayedSeconds, Diary.Days[^1]);
        double Minutes() => (game.PlayedSeconds - start) / 60;
        game.AfterFrame += Watch;
        // Whoever has just begun, or is in the middle of a lesson, has no time to look around.
        if (game.User.Level > 2)
            player.LookAround(name => Diary.Meet(name), page.Welcomes, Events.LookAtHome);
        player.VisitBoardWeek(LongestBoardWeek);
        player.PlayUntil(() => player.IsTired || Minutes() > LongestSitting);
        player.ClaimChallenge();
        page.Sittings.Add(Minutes());
        MeetWhatHasNoFaceOfItsOwn();
        Events.EndSitting();
        Tracks.Look(page.Day);
        game.AfterFrame -= Watch;
    }

    private void Watch()
    {
        if (game.PopupName is not "none" and var popup)
            Diary.Meet(popup);
        Events.Watch();
    }

    private void MeetWhatHasNoFaceOfItsOwn()
    {
        if (game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity is { TaskStartTime: > 0 })
            Diary.Meet("a customer in a hurry");
        if (EndlessTreasureOfferHandler.Current is { IsActive: true, IsFashionActive: true })
            Diary.Meet("the Hatbox Trail");
        Diary.Discover($"friend {game.Master.BoardEntity.Meta.MetaLevel}");
        foreach (var link in CurrentGame.Chains.GetAllLinksOrderedByUnlockLevel().Where(link => link.UnlockLevel <= game.User.Level))
            Diary.Discover($"things from {Localizer.Text($"key_itemsetid{link.SpawnerSetId}")}");
        foreach (var icon in Node.Root.GetAllInChildren<ScrollableItem>(activeOnly: true))
            Diary.Discover(SimulatedPlayer.NameOf(icon));
    }

    private void EndDay(DayPage page)
    {
        var user = game.User;
        page.Level = user.Level;
        (page.Purse["coins"], page.Purse["gems"], page.Purse["energy"]) = (user.Coin, user.Gem, user.Energy);
        page.Purse["boosters"] = user.Boosters.Sum(booster => booster.BoosterCount);
        page.Purse["kB saved"] = (int)(new FileInfo(Path.Combine(game.DataFolder, Store.FileName)).Length / 1024);
    }
}
