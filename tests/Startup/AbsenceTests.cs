/*
 * Plays one prepared game along several courses and compares, as text, what the player has at the
 * end. The nested fixture makes a saved folder for a day when it is first asked for, and each
 * course runs on a fresh copy of it, so courses cannot influence one another. A course is an
 * action on the running game: the tests sleep, minimize, restart or shift the clock in it, while
 * the fixture starts the game before it and sums up after it. Popups are closed and both screens
 * visited before the summing up, because some things are handed over only there.
 */
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>
/// A player with everything under way. However she is away, she owns the same afterwards; and a wrong clock that is put right has in the end
/// cost her nothing and paid her nothing.
/// </summary>
public sealed class AbsenceTests(AbsenceTests.Lives lives) : IClassFixture<AbsenceTests.Lives>
{
    /// <summary>
    /// Lengths are in seconds, the unit in which the clock shifts and sleeps below take them.
    /// </summary>
    private const int Minute = 60,
        Night = 9 * 3600,
        NineDays = 9 * 86400,
        // By then the next turn of each event runs.
        FourWeeks = 28 * 86400;

    public static TheoryData<double, int> Cases
    {
        get
        {
            // Six days times three lengths make 18 cases. A day is an offset in seconds: 170_000
            // is a little under two days, 2_080_800 is 24 days and two hours.
            TheoryData<double, int> cases = [];
            // Between them all kinds of event run, and the garden. On the last the weekend's offer does, and the album ends within nine days.
            foreach (var day in new double[] { 0, 170_000, 690_000, 1_380_000, 1_985_000, 2_080_800 })
            foreach (var length in new[] { Minute, Night, NineDays })
                cases.Add(day, length);
            return cases;
        }
    }

    /// <summary>
    /// The life with the game closed is the yardstick for the other two. All three begin with
    /// copies of the same folder and let the same number of seconds pass, so a difference in the
    /// text points to the way of being away.
    /// </summary>
    [Theory]
    [MemberData(nameof(Cases))]
    public void SheOwnsTheSameHoweverSheWasAway(double day, int seconds)
    {
        // The virtual time has to move between Close and Start, or a running game would live
        // through it.
        var closed = lives.Play(day, game =>
        {
            game.Close();
            Device.AdvanceVirtualTime(seconds);
            game.Start();
        });
        Assert.Equal(closed, lives.Play(day, game => game.MinimizeFor(seconds)));
        Assert.Equal(closed, lives.Play(day, game => game.SleepFor(seconds)));
    }

    [Theory]
    [MemberData(nameof(Cases))]
    [InlineData(0, FourWeeks)]
    [InlineData(690_000, FourWeeks)]
    [InlineData(2_080_800, FourWeeks)]
    public void AWrongClockThatIsPutRightCostsAndPaysNothing(double day, int seconds)
    {
        // However wrong another clock was, it is compared with the same life.
        var right = lives.Once((day, Math.Max(seconds, NineDays)), () => Play(0));
        // The yardstick depends only on the day and the length of the last sleep. The cases of a
        // minute, a night and nine days therefore share one per day: Math.Max makes 777,600
        // seconds of each.
        Assert.Equal(right, Play(-seconds));
        Assert.Equal(right, Play(seconds));

        // Sets the clock wrong by the given seconds and then back by the same amount, so the
        // shifts add up to zero. With 0 it goes through the same steps and running time without a
        // shift, which makes it comparable.
        string Play(int wrongBy)
        {
            // Filled from within the course, because the fixture's Play hands back only what she
            // owns at the end.
            var underWay = "";
            var owned = lives.Play(day, game =>
            {
                // Noted before the first shift, so that turns which appear under the wrong clock
                // can be told from those she already had.
                var met = Lives.Turns(game).ConvertAll(turn => turn.ID);
                foreach (var set in new[] { wrongBy, -wrongBy })
                {
                    game.ShiftClock(set);
                    App.TryPauseForSleep();
                    game.RunFor(2);
                    Lives.LookAround(game);
                    // What an event of that other time gives to begin with would become coins.
                    foreach (var turn in Lives.Turns(game).Where(turn => !met.Contains(turn.ID)))
                        turn.EventCurrency = 0;
                }
                // Taken once the clock is right again but before the long sleep. Nine days would
                // outlast the hour of unlimited energy and the two days of the trade that Begin
                // sets, and nothing would be left to compare.
                underWay = $"{Lives.Places(game)}\n{string.Join(' ', Lives.Ends(game))}";
                game.SleepFor(Math.Max(seconds, NineDays));
            });
            return $"{underWay}\n{owned}";
        }
    }

    /// <summary>For a closed game a clock that ran ahead is time that has passed, until it is put right.</summary>
    [Theory]
    [TakesLong]
    [InlineData(170_000)]
    [InlineData(1_380_000)]
    [InlineData(2_080_800)]
    public void ARunWithAWrongClockCostsNothingThatLasts(double day)
    {
        // The yardstick restarts twice as well, with a shift of 0. Once would not do here: its key
        // holds just day and length, and (2_080_800, FourWeeks) already stands for a life of the
        // test above, which shifts the clock of a running game.
        var right = Play(0);
        Assert.Equal(right, Play(-FourWeeks));
        Assert.Equal(right, Play(FourWeeks));

        string Play(int wrongBy)
        {
            var places = "";
            var owned = lives.Play(day, game =>
            {
                foreach (var set in new[] { wrongBy, -wrongBy })
                {
                    game.Restart(set);
                    Lives.LookAround(game);
                }
                // Another customer in a hurry may have come meanwhile, with an hour of her own.
                places = $"{Lives.Places(game)}\n{string.Join(' ', Lives.Ends(game).SkipLast(1))}";
                game.SleepFor(FourWeeks);
            });
            return $"{places}\n{owned}";
        }
    }

    /// <summary>Each day's player is made once.</summary>
    public sealed class Lives : IDisposable
    {
        /// <summary>Of the trail's steps.</summary>
        private const int FirstPrice = 3;

        /// <summary>
        /// From a day to the folder of the closed game that Begin made for it. These folders are
        /// templates: Play copies from them and never opens a game on them, and they last until
        /// Dispose.
        /// </summary>
        private readonly Dictionary<double, string> _folders = [];
        /// <summary>
        /// The key does not say what was played, so callers that share a day and a length must pass
        /// the same course.
        /// </summary>
        private readonly Dictionary<(double Day, int Length), string> _played = [];

        public void Dispose() => _folders.Values.ToList().ForEach(folder => Directory.Delete(folder, recursive: true));

        /// <summary>Plays a course that several tests need, and remembers how it ended.</summary>
        public string Once((double Day, int Length) life, Func<string> play) =>
            _played.TryGetValue(life, out var end) ? end : _played[life] = play();

        /// <summary>Answers what she owns in the end.</summary>
        public string Play(double day, Action<HeadlessGame> course)
        {
            // The template is made on first use, so a day that no test asks for costs nothing.
            if (!_folders.TryGetValue(day, out var life))
                _folders[day] = life = Begin(day);
            var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
            // Takes the files that lie directly in the template's folder; the copy gets a new
            // name, so several courses of one day do not meet.
            foreach (var file in Directory.GetFiles(life))
                File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
            try
            {
                // Her first evening took a few minutes.
                using var game = Open(folder, day + 10 * Minute);
                game.Start();
                BeQuiet(game);
                course(game);
                LookAround(game);
                return Owned(game);
            }
            finally
            {
                // The game is declared with using inside the try block, so it is disposed before
                // its folder is deleted, also when the course throws.
                Directory.Delete(folder, recursive: true);
            }
        }

        /// <summary>Some things come only to the board, others only home.</summary>
        internal static void LookAround(HeadlessGame game)
        {
            // Until then nothing opens after a sleep.
            Pointer.QueueAction(PointerAction.Move, Pointer.Position);
            BeQuiet(game);
            // The order matters: the board comes first and home last, so this ends at home
            // wherever it began. A screen that is already open is not entered again, as its button
            // belongs to the other one.
            foreach (var (screen, button) in new[] { ("board", "PlayButton"), ("home", "HomeButton") })
            {
                if (game.ScreenName == screen)
                    continue;
                game.Tap(button);
                game.RunUntil(() => game.ScreenName == screen);
                BeQuiet(game);
            }
        }

        internal static List<RecurringEventEntity> Turns(HeadlessGame game) => game.Master.BoardEntity.FeatureEntity.RecurringEventEntities;

        /// <summary>Where she stands in what ends.</summary>
        internal static string Places(HeadlessGame game)
        {
            // No run at all and a run with a progress of 0 or less both read as 0, so a garden
            // that was never entered looks the same in each life.
            var garden = CurrentGame.Features!.BoardWeekHandler.CurrentEventRun;
            string[] places =
            [
                $"garden: {(garden?.Progress > 0 ? garden.Progress : 0)}",
                // Its gifts may have been handed over.
                $"trail: {EndlessTreasureHandler.Current!.OpenStepIndex > FirstPrice}",
                $"album: {CardAlbumManager.Current!.CurrentAlbum?.AlbumEntity.GetTotalOwnedCardCount()}",
            ];
            return string.Join('\n', places);
        }

        /// <summary>In quarters of an hour.</summary>
        internal static IEnumerable<double> Ends(HeadlessGame game)
        {
            // The present is read once, so the three ends are measured from the same moment.
            var (record, now) = (game.Master.BoardEntity, DateUtils.GetCurrentMilliseconds());
            var unlimited = record.User.UnlimitedEnergyEntity;
            // The order is relied upon: the restart test drops the last entry. The sum is a point
            // in time only while there is exactly one trade, the one that Begin puts there.
            // Unlimited energy that is not active and a task that is over count as ending now,
            // which gives 0.
            long[] ends =
            [
                unlimited.Active ? unlimited.StartedTimeStampMs + unlimited.Duration : now,
                record.Inventory.ArchiveTaskItems.Sum(trade => trade.EndTimeSeconds * 1000),
                Math.Max(now, record.BoardTask.TimeLimitedTaskEntity!.TaskEndTime),
            ];
            // Rounding hides the few seconds by which two courses differ: an end 3,000 seconds
            // away is 3.33 quarters and gives 3, and so does one 2,990 seconds away. Callers may
            // enumerate late, since the ends and the present are fixed by then.
            return ends.Select(end => Math.Round((end - now) / 900_000.0));
        }

        /// <summary>
        /// The game comes back with its clock shifted but not started, so that it wakes up at the
        /// wanted time. Play goes on with Start, Begin with ReturnAt; both dispose of it.
        /// </summary>
        private static HeadlessGame Open(string folder, double day)
        {
            var game = new HeadlessGame(folder);
            Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
            HeadlessEngine.SetPaymentStoreOpen(true);
            game.ShiftClock(day);
            return game;
        }

        /// <summary>
        /// Makes the template. What runs out soon, the energy and the trade, is set last, so that
        /// the purchases and the walk through the screens do not use up its time.
        /// </summary>
        private static string Begin(double day)
        {
            var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
            using var game = Open(folder, day);
            game.ReturnAt(18);
            LookAround(game);
            foreach (
                var turn in CurrentGame
                    .Features!.GetHandlers<RecurringEventHandlerBase>()
                    .Where(turn => turn.EventState == EventState.StartTime)
            )
                turn.StartEvent();
            // The handlers are asked again, because those started just above count as active only
            // now. One without a currency gets exactly the points its current reward needs, or 0
            // if it has no such reward.
            foreach (var turn in CurrentGame.Features!.GetHandlers<RecurringEventHandlerBase>().Where(turn => turn.IsActive))
            {
                if (turn is IEventCurrencyHandler currency)
                    currency.AddEventCurrency(9, "test");
                else
                    turn.AddProgress(turn.CurrentRewardData?.NeededPoint ?? 0);
            }
            if (EventPlay.ShowsIcon)
                EnterGarden(game);
            SeasonPassCheats.AddSeasonPoints(70);
            // She has had the free present of the season before.
            var seasons = game.User.SeasonPassEntity.Seasons;
            // The new season's number is worked out from the last entry before the insertion: if
            // that is 5, season 4 is put in front of the list.
            seasons.Insert(0, new(seasons[^1].ID - 1) { ClaimedRegularPhases = [0], Removed = true });
            SafeCheats.FillSafe(30);
            DailyChallengeCheats.CompleteChallengeTask(2);
            CardAlbumCheats.TakeCard(1, 1);
            BuyWhatOpensGifts(game);
            LookAround(game);
            var now = DateUtils.GetCurrentMilliseconds();
            game.User.UnlimitedEnergyEntity = new()
            {
                Active = true,
                StartedTimeStampMs = now,
                Duration = 3600_000,
            };
            // Trades end in seconds while the clock gives milliseconds, hence the division; 2 *
            // 86400 is two days.
            game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(now / 1000 + 2 * 86400, new ItemLinkID(1, 0)) { Activated = true }];
            // The game is closed before the folder is handed over, since Play copies its files as
            // they lie on the disk.
            game.Close();
            return folder;
        }

        /// <summary>The gifts stay where they are.</summary>
        private static void BuyWhatOpensGifts(HeadlessGame game)
        {
            // The trail has one of two counters, and the conditional ref sets the one in use. That
            // has to come before the search for a package, which asks what the open step sells.
            var trail = EndlessTreasureHandler.Current!;
            (trail.IsFashionTrail ? ref game.User.EndlessTreasureFashionIndex : ref game.User.EndlessTreasureIndex) = FirstPrice;
            var shop = IAPController.GetPackagesConfig();
            ShopBasePackage?[] goods =
            [
                shop.GetEndlessPackages().Find(package => trail.IsSoldByOpenStep(package.ID))!,
                shop.FindPackageByProductId(SpecialOfferHandler.Current!.ActiveCalendarOffer?.Config.Packages[0].PackageID),
            ];
            // Skips what was not found, such as the calendar's package on a day without an offer.
            // Each purchase is seen through to its popup, and that is closed, before the next
            // begins.
            foreach (var package in goods.OfType<ShopBasePackage>())
            {
                PurchaseButton.StartPurchase(package);
                game.ConfirmPurchase();
                game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
                BeQuiet(game);
            }
        }

        private static void EnterGarden(HeadlessGame game)
        {
            game.Tap(EventPlay.Icon);
            game.RunFor(1);
            game.Tap("BoardWeekPopup/PlayButton");
            // The board has to be the event's, be ready and accept input before its progress is
            // set; the screen's name alone would not tell.
            game.RunUntil(() =>
                SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && game.AcceptsInput
            );
            BeQuiet(game);
            game.Board.EventEntity!.Progress = 7;
            game.Tap("HomeButton");
            game.RunUntil(() => game.ScreenName == "home");
        }

        private static void BeQuiet(HeadlessGame game)
        {
            // Waits for four quiet rounds in a row, each followed by 0.7 seconds, so at least 2.8
            // seconds. A popup or blocked input sets the count back to 0, which catches popups
            // that follow one another. After 200 rounds the test fails instead of hanging.
            for (int quiet = 0, steps = 0; quiet < 4; game.RunFor(0.7f))
            {
                Assert.True(steps++ < 200, $"{game.PopupName} does not close");
                quiet = game.AcceptsInput && game.PopupName == "none" ? quiet + 1 : 0;
                // This popup is left by its own button; the others are closed from the top. While
                // input is blocked nothing is tapped and the round merely passes.
                if (game.AcceptsInput && game.PopupName == nameof(LastChancePopup))
                    game.Tap($"{nameof(LastChancePopup)}/QuitButton");
                else if (game.AcceptsInput && quiet == 0)
                    game.CloseTopPopup();
            }
        }

        private static string Owned(HeadlessGame game)
        {
            var record = game.Master.BoardEntity;
            var (user, features) = (record.User, record.FeatureEntity);
            // Board and inventory are counted together, so an item that has moved from one to the
            // other makes no difference; empty places drop out.
            var lying = record.Positions.Select(place => place.Item).OfType<ItemEntity>().Concat(record.Inventory.InventoryItems);
            string[] owned =
            [
                $"purse: {user.Energy} {user.Gem} {user.Coin}",
                $"boosters: {List(user.Boosters.Select(booster => booster.BoosterCount))}",
                $"items: {List(lying)}",
                $"won: {List(user.ActiveRewards.Select(won => $"{won.SetID}_{won.Level}"))}",
                $"gifts of the calendar: {user.DailyReward.TotalProgress}",
                $"safe: {user.PiggyBankEntity.PiggyBankTotalGemCount}",
                $"album: {features.CardCollectionEntity!.AlbumEntities.Sum(album => album.CategoryEntities.Sum(page => page.TakenCards.Count))}",
                .. user
                    .SeasonPassEntity.Seasons.Where(season => season.Point > 0)
                    .Select(season => $"season: {season.Point} {List(season.ClaimedRegularPhases ?? [])}"),
                .. features
                    .RecurringEventEntities.Where(turn => turn.Step > 1 || turn.Progress > 0)
                    .Select(turn => $"event {turn.ID}: {turn.Step} {turn.Progress}"),
                .. features
                    .DailyChallengeEntity!.DailyChallengeWeekEntityList.Where(week => week.Progress > 0)
                    .Select(week => $"week: {week.Progress} {week.Step}"),
            ];
            // Sorted, so that the order in which seasons or events are stored does not matter.
            // Entries without progress are left out above, so an event that has merely begun, at
            // step 1 with 0, is no difference.
            return string.Join('\n', owned.Order(StringComparer.Ordinal));
        }

        /// <summary>
        /// Sorts as text, not by value: 9, 10 and 2 give "10 2 9". Duplicates stay, so two equal
        /// items differ from one.
        /// </summary>
        private static string List<T>(IEnumerable<T> things) =>
            string.Join(' ', things.Select(thing => $"{thing}").Order(StringComparer.Ordinal));
    }
}
