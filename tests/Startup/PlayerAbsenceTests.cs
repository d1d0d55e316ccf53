/*
 * Plays the same absence in several ways from copies of one prepared save and compares text
 * descriptions of what the player owns afterwards. A test passes a starting day and its actions to
 * the shared fixture, which creates the save for that day on first use, copies it, starts a game,
 * closes popups, runs the actions, visits both screens and describes the result. The tests of a
 * wrong clock also compare feature progress and timers, taken before a long sleep. As whole texts
 * are compared, everything that may differ by chance must be rounded, sorted or left out.
 */
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>An absence must have the same result whether the game was closed, minimized or asleep, or the clock was wrong.</summary>
public sealed class PlayerAbsenceTests(PlayerAbsenceTests.SimulatedAbsences absences) : IClassFixture<PlayerAbsenceTests.SimulatedAbsences>
{
    /// <summary>
    /// All these are int values in seconds. Four weeks are 2,419,200 seconds, which no longer fit
    /// into an int when multiplied by 1000, so convert to milliseconds in long or double.
    /// </summary>
    private const int SecondsPerMinute = 60,
        SecondsPerHour = 60 * SecondsPerMinute,
        SecondsPerDay = 24 * SecondsPerHour,
        NightInSeconds = 9 * SecondsPerHour,
        NineDaysInSeconds = 9 * SecondsPerDay,
        // After four weeks the next run of each event has started.
        FourWeeksInSeconds = 28 * SecondsPerDay;

    /// <summary>Seconds after the start of the test clock.</summary>
    private const double SecondsUntilFirstWednesday = 0,
        SecondsUntilFirstFriday = 170_000,
        SecondsUntilSecondThursday = 690_000,
        SecondsUntilThirdFriday = 1_380_000,
        SecondsUntilFourthFriday = 1_985_000,
        SecondsUntilFourthSaturday = 2_080_800;

    public static TheoryData<double, int> AbsenceStartsAndLengths
    {
        get
        {
            // Six days with three lengths each give 18 cases.
            TheoryData<double, int> cases = [];
            // Together, these days include each kind of event.
            foreach (
                var day in new[]
                {
                    SecondsUntilFirstWednesday,
                    SecondsUntilFirstFriday,
                    SecondsUntilSecondThursday,
                    SecondsUntilThirdFriday,
                    SecondsUntilFourthFriday,
                    SecondsUntilFourthSaturday,
                }
            )
            foreach (var length in new[] { SecondsPerMinute, NightInSeconds, NineDaysInSeconds })
                cases.Add(day, length);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(AbsenceStartsAndLengths))]
    public void ThePlayerOwnsTheSameWhetherTheGameWasClosedMinimizedOrAsleep(double day, int absenceSeconds)
    {
        // The closed game serves as the standard for the other two. Time moves on while no game
        // runs, and the same game object is started again.
        var closed = absences.PlayAndDescribeOwnedItems(day, game =>
        {
            game.Close();
            Device.AdvanceVirtualTime(absenceSeconds);
            game.Start();
        });
        Assert.Equal(closed, absences.PlayAndDescribeOwnedItems(day, game => game.MinimizeWindowFor(absenceSeconds)));
        Assert.Equal(closed, absences.PlayAndDescribeOwnedItems(day, game => game.SimulateComputerSleep(absenceSeconds)));
    }

    /// <param name="day">The day on which the clock is wrong, in seconds after the first day of the test clock.</param>
    /// <param name="clockErrorSeconds">By how many seconds the clock is first behind, and in a second game ahead.</param>
    [Theory]
    [MemberData(nameof(AbsenceStartsAndLengths))]
    [InlineData(SecondsUntilFirstWednesday, FourWeeksInSeconds)]
    [InlineData(SecondsUntilSecondThursday, FourWeeksInSeconds)]
    [InlineData(SecondsUntilFourthSaturday, FourWeeksInSeconds)]
    public void AWrongClockThatIsCorrectedInAnOpenGameChangesNothing(double day, int clockErrorSeconds)
    {
        // Events end during this sleep, so a wrong time in the save would change what the player owns.
        var secondsAsleepAfterwards = Math.Max(clockErrorSeconds, NineDaysInSeconds);
        // The key holds the day and the length of the sleep, since nothing else matters with a
        // correct clock. Errors of a minute, a night and nine days all lead to a sleep of nine
        // days, so those three cases of a day share one result.
        var resultWithCorrectClock = absences.PlayOrGetCachedResult((day, secondsAsleepAfterwards), () => PlayWithClockWrongBy(0));
        Assert.Equal(resultWithCorrectClock, PlayWithClockWrongBy(-clockErrorSeconds));
        Assert.Equal(resultWithCorrectClock, PlayWithClockWrongBy(clockErrorSeconds));

        // With zero seconds the same visits take place without any shift, so the standard differs
        // from the other games only in the clock.
        string PlayWithClockWrongBy(int secondsAhead)
        {
            var progress = "";
            var owned = absences.PlayAndDescribeOwnedItems(day, game =>
            {
                // Must be read before the first shift, because a wrong date can start other
                // events.
                var eventIdsWithCorrectClock = SimulatedAbsences.GetEventRuns(game).ConvertAll(eventRun => eventRun.ID);
                ShiftClockAndVisitAllScreens(game, secondsAhead, eventIdsWithCorrectClock);
                // The opposite shift makes the clock correct again, and the screens are visited
                // once more so that the game can react to it.
                ShiftClockAndVisitAllScreens(game, -secondsAhead, eventIdsWithCorrectClock);
                // Taken before the sleep, during which events end and timers run out.
                progress =
                    $"{SimulatedAbsences.DescribeFeatureProgress(game)}\n{string.Join(' ', SimulatedAbsences.GetRemainingQuarterHoursOfTimers(game))}";
                game.SimulateComputerSleep(secondsAsleepAfterwards);
            });
            return $"{progress}\n{owned}";
        }

        static void ShiftClockAndVisitAllScreens(HeadlessGame game, int shift, List<int> eventIdsWithCorrectClock)
        {
            game.ShiftClock(shift);
            App.TryNotifyListenersOfComputerSleep();
            game.RunFor(2);
            SimulatedAbsences.VisitAllScreens(game);
            // At its end, an event that runs only at the wrong date would exchange its currency for coins.
            foreach (var eventRun in SimulatedAbsences.GetEventRuns(game))
                if (!eventIdsWithCorrectClock.Contains(eventRun.ID))
                    eventRun.EventCurrency = 0;
        }
    }

    /// <summary>
    /// A game that starts with the clock ahead treats the difference as time that has passed, until the clock is correct.
    /// </summary>
    /// <param name="day">The day of the restart, in seconds after the first day of the test clock.</param>
    [Theory]
    [SlowTest]
    [InlineData(SecondsUntilFirstFriday)]
    [InlineData(SecondsUntilThirdFriday)]
    [InlineData(SecondsUntilFourthSaturday)]
    public void ARestartWithAWrongClockChangesNothingOnceItIsCorrected(double day)
    {
        // Three whole games are played for each day, since this standard includes restarts and is
        // not cached.
        var resultWithCorrectClock = PlayWithClockWrongBy(0);
        Assert.Equal(resultWithCorrectClock, PlayWithClockWrongBy(-FourWeeksInSeconds));
        Assert.Equal(resultWithCorrectClock, PlayWithClockWrongBy(FourWeeksInSeconds));

        string PlayWithClockWrongBy(int secondsAhead)
        {
            var progress = "";
            var owned = absences.PlayAndDescribeOwnedItems(day, game =>
            {
                // Both shifts add to the clock, so the second restart happens at the correct time.
                int[] wrongAndCorrectedClock = [secondsAhead, -secondsAhead];
                foreach (var clockShift in wrongAndCorrectedClock)
                {
                    game.Restart(clockShift);
                    SimulatedAbsences.VisitAllScreens(game);
                }
                // The last timer belongs to the timed customer, who may have been replaced.
                progress =
                    $"{SimulatedAbsences.DescribeFeatureProgress(game)}\n{string.Join(' ', SimulatedAbsences.GetRemainingQuarterHoursOfTimers(game).SkipLast(1))}";
                // Lets running events end, so that a wrong time left in the save would show in
                // what the player owns.
                game.SimulateComputerSleep(FourWeeksInSeconds);
            });
            return $"{progress}\n{owned}";
        }
    }

    /// <summary>Creates one save for each day on which an absence can start. Each absence is played from a copy of that save.</summary>
    public sealed class SimulatedAbsences : IDisposable
    {
        /// <summary>
        /// BuyPackagesWithGifts puts the player on this step and buys it. Progress beyond it
        /// therefore shows that the purchase was counted.
        /// </summary>
        private const int FirstPaidTreasureStep = 3;

        /// <summary>
        /// The fixture lives as long as all tests of the class, so the slow preparation happens
        /// once per day. xUnit runs the tests of one class one after another, so the dictionaries
        /// need no lock.
        /// </summary>
        private readonly Dictionary<double, string> _saveFoldersByAbsenceStart = [];
        private readonly Dictionary<(double Day, int Length), string> _resultsBySimulation = [];

        public void Dispose() => _saveFoldersByAbsenceStart.Values.ToList().ForEach(folder => Directory.Delete(folder, recursive: true));

        /// <summary>
        /// Plays only if there is no result yet. The key must contain everything the result depends
        /// on, or another case would get a wrong one. If playing throws, nothing is stored.
        /// </summary>
        public string PlayOrGetCachedResult((double Day, int Length) simulation, Func<string> play) =>
            _resultsBySimulation.TryGetValue(simulation, out var result) ? result : _resultsBySimulation[simulation] = play();

        public string PlayAndDescribeOwnedItems(double absenceStartSeconds, Action<HeadlessGame> actions)
        {
            if (!_saveFoldersByAbsenceStart.TryGetValue(absenceStartSeconds, out var saveFolder))
                _saveFoldersByAbsenceStart[absenceStartSeconds] = saveFolder = CreateSaveFolderForAbsenceStart(absenceStartSeconds);
            // The game writes to its folder, so it works on a copy and the prepared save stays
            // unchanged for the next absence. Only files directly in the folder are copied, not
            // subfolders.
            var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
            foreach (var file in Directory.GetFiles(saveFolder))
                File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
            try
            {
                // Creating the save took a few minutes of game time.
                using var game = CreateGameAndShiftClock(folder, absenceStartSeconds + 10 * SecondsPerMinute);
                game.Start();
                ClosePopups(game);
                actions(game);
                // Rewards that are still waiting for a screen must be granted before the items are
                // described.
                VisitAllScreens(game);
                return DescribeOwnedItems(game);
            }
            finally
            {
                // The game is declared inside the try block, so it is disposed before its folder
                // is deleted.
                Directory.Delete(folder, recursive: true);
            }
        }

        /// <summary>Some rewards are granted only on the board or only on the home screen.</summary>
        internal static void VisitAllScreens(HeadlessGame game)
        {
            // After a sleep, popups open only once the pointer moves.
            Pointer.QueueAction(PointerAction.Move, Pointer.Position);
            ClosePopups(game);
            // A screen that is already shown is skipped. Home comes last, so the game always ends
            // there.
            foreach (var (screen, button) in new[] { ("board", "PlayButton"), ("home", "HomeButton") })
            {
                if (game.ScreenName == screen)
                    continue;
                game.Tap(button);
                game.RunUntil(() => game.ScreenName == screen);
                ClosePopups(game);
            }
        }

        /// <summary>
        /// These are the entities of the save itself, so setting a value on them changes the game.
        /// </summary>
        internal static List<RecurringEventEntity> GetEventRuns(HeadlessGame game) =>
            game.GameRoot.PlayerSave.FeatureEntity.RecurringEventEntities;

        internal static string DescribeFeatureProgress(HeadlessGame game)
        {
            // A missing garden and one without progress are both described as 0, because it does
            // not matter whether the entity was created.
            var garden = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekEntity;
            string[] progress =
            [
                $"garden: {(garden?.Progress > 0 ? garden.Progress : 0)}",
                // The gifts after the paid step may have been granted automatically.
                $"trail: {EndlessTreasureHandler.Current!.CurrentStepIndex > FirstPaidTreasureStep}",
                $"album: {CardAlbumManager.Current!.CurrentAlbum?.AlbumEntity.GetTotalOwnedCardCount()}",
            ];
            return string.Join('\n', progress);
        }

        /// <summary>Includes unlimited energy, the trade and the timed customer.</summary>
        internal static IEnumerable<double> GetRemainingQuarterHoursOfTimers(HeadlessGame game)
        {
            // The time is read once, so that all timers are measured from the same moment.
            var (save, now) = (game.GameRoot.PlayerSave, DateUtils.GetCurrentUnixMilliseconds());
            var unlimited = save.User.UnlimitedEnergyEntity;
            // Unlimited energy that is inactive and a customer whose time is over end "now", which
            // gives 0 instead of a negative number. The prepared save has one trade, so the sum is
            // its end. The customer must stay last, because one test leaves out the last timer.
            long[] ends =
            [
                unlimited.Active ? unlimited.StartedTimeStampMs + unlimited.Duration : now,
                save.Inventory.ArchiveTaskItems.Sum(trade => trade.EndTimeSeconds * 1000),
                Math.Max(now, save.BoardTask.TimeLimitedTaskEntity!.TaskEndTime),
            ];
            // Rounding hides the seconds that taps and popups take: with 57 minutes left, 57 / 15
            // = 3.8 becomes 4, the same as for a full hour.
            return ends.Select(end => Math.Round((end - now) / (15.0 * SecondsPerMinute * 1000)));
        }

        /// <summary>
        /// Returns a game that is not started yet, so the settings and the clock are in place when
        /// the caller starts it. The caller must also dispose it.
        /// </summary>
        private static HeadlessGame CreateGameAndShiftClock(string folder, double secondsToShift)
        {
            var game = new HeadlessGame(folder);
            AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
            HeadlessGame.SetPaymentStoreEnabled(true);
            game.ShiftClock(secondsToShift);
            return game;
        }

        /// <summary>
        /// Gives the player something in each feature that an absence could change: events, a
        /// season, the safe, cards, purchases and timers. The caller keeps the folder and deletes
        /// it when the fixture is disposed.
        /// </summary>
        private static string CreateSaveFolderForAbsenceStart(double absenceStartSeconds)
        {
            var folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
            using var game = CreateGameAndShiftClock(folder, absenceStartSeconds);
            game.StartAtLevel(18);
            VisitAllScreens(game);
            foreach (
                var eventRun in CurrentGame
                    .Features!.GetHandlers<RecurringEventHandlerBase>()
                    .Where(eventRun => eventRun.EventState == RecurringEventState.StartTime)
            )
                eventRun.StartEvent();
            // The handlers are queried again to include the events just started. An event gets
            // either its own currency or exactly the points its current step needs, and none if it
            // has no current step.
            foreach (var eventRun in CurrentGame.Features!.GetHandlers<RecurringEventHandlerBase>().Where(eventRun => eventRun.IsActive))
            {
                if (eventRun is IEventWithOwnCurrency currency)
                    currency.AddEventCurrency(9, "test");
                else
                    eventRun.AddEventPoints(eventRun.Progress.CurrentStep?.NeededPoint ?? 0);
            }
            // The board week does not run on all the chosen days, so it is played only if its icon
            // is there.
            if (BoardWeekTestGame.IsHomeIconVisible)
                PlayBoardWeek(game);
            SeasonPassCheats.AddSeasonPoints(70);
            var seasons = game.User.SeasonPassEntity.Seasons;
            // Adds a removed season before the present ones, with an id one below the last, so
            // that the save also holds a finished season with a claimed phase.
            seasons.Insert(0, new(seasons[^1].ID - 1) { ClaimedRegularPhases = [0], Removed = true });
            GemSafeCheats.FillSafe(30);
            DailyChallengeCheats.CompleteChallengeTask(2);
            CardAlbumCheats.TakeCard(1, 1);
            BuyPackagesWithGifts(game);
            VisitAllScreens(game);
            // Read only now, after all the steps that take game time, so that nearly the whole
            // hour is left when the save is closed.
            var now = DateUtils.GetCurrentUnixMilliseconds();
            game.User.UnlimitedEnergyEntity = new()
            {
                Active = true,
                StartedTimeStampMs = now,
                Duration = SecondsPerHour * 1000,
            };
            // Two days outlast a minute or a night but not nine days, so the absences fall on both
            // sides of its end.
            game.StartItemChainTrade(hours: 48);
            // Closed before the folder is returned, because its files are copied right afterwards.
            game.Close();
            return folder;
        }

        /// <summary>Buys packages that unlock gifts, and does not claim the gifts.</summary>
        private static void BuyPackagesWithGifts(HeadlessGame game)
        {
            // The save has one step index for each kind of trail. The conditional ref sets the one
            // that the current trail uses.
            var trail = EndlessTreasureHandler.Current!;
            (trail.IsFashionTrail ? ref game.User.EndlessTreasureFashionIndex : ref game.User.EndlessTreasureIndex) = FirstPaidTreasureStep;
            var shop = IAPController.GetPackagesConfig();
            ShopPackage?[] goods =
            [
                shop.GetEndlessTreasurePackages().Find(package => trail.DoesCurrentStepSellPackage(package.ID))!,
                shop.FindPackageByProductId(SpecialOfferHandler.Current!.ActiveScheduledOffer?.Config.Packages[0].PackageID),
            ];
            // Skips null entries, so on a day without a special offer only the package of the
            // trail is bought.
            foreach (var package in goods.OfType<ShopPackage>())
            {
                PurchaseButton.StartPurchase(package);
                game.ConfirmPurchase();
                // The popup confirms that the purchase is complete. It must be closed before the
                // next purchase starts.
                game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
                ClosePopups(game);
            }
        }

        private static void PlayBoardWeek(HeadlessGame game)
        {
            game.Tap(BoardWeekTestGame.HomeIconNodePath);
            game.RunFor(1);
            game.Tap("BoardWeekPopup/PlayButton");
            // The event board must be ready as well as the input, since the home screen also
            // accepts input before the change.
            game.RunUntil(() =>
                BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && game.AcceptsInput
            );
            ClosePopups(game);
            // Sets progress directly instead of merging items, then leaves the board for the home
            // screen.
            game.Board.EventEntity!.Progress = 7;
            game.Tap("HomeButton");
            game.RunUntil(() => game.ScreenName == "home");
        }

        /// <summary>
        /// Returns only after four checks in a row without a popup, 0.7 seconds apart, because
        /// closing one popup can open the next a little later. A popup or blocked input starts the
        /// count again.
        /// </summary>
        private static void ClosePopups(HeadlessGame game)
        {
            for (int quiet = 0, steps = 0; quiet < 4; game.RunFor(0.7f))
            {
                // Ends the test with the name of the popup after 200 rounds, which are 140
                // simulated seconds, instead of looping forever.
                Assert.True(steps++ < 200, $"{game.PopupName} does not close");
                quiet = game.AcceptsInput && game.PopupName == "none" ? quiet + 1 : 0;
                // The offer is left through its own button and other popups through the general
                // way. If input is accepted and the count is 0, a popup must be open; without
                // input the loop only waits.
                if (game.AcceptsInput && game.PopupName == nameof(DeclineOfferPopup))
                    game.Tap($"{nameof(DeclineOfferPopup)}/QuitButton");
                else if (game.AcceptsInput && quiet == 0)
                    game.CloseTopPopup();
            }
        }

        /// <summary>
        /// Builds one line per kind of possession. Seasons, events and weeks without progress are
        /// left out, so it makes no difference whether the game has merely created an entry for
        /// them.
        /// </summary>
        private static string DescribeOwnedItems(HeadlessGame game)
        {
            var save = game.GameRoot.PlayerSave;
            var (user, features) = (save.User, save.FeatureEntity);
            // Items on the board and in the inventory form one list without their places, so
            // moving an item is no difference. Empty places are dropped.
            var items = save.Positions.Select(place => place.Item).OfType<ItemEntity>().Concat(save.Inventory.InventoryItems);
            string[] owned =
            [
                $"purse: {user.Energy} {user.Gem} {user.Coin}",
                $"boosters: {JoinSorted(user.Boosters.Select(booster => booster.BoosterCount))}",
                $"items: {JoinSorted(items)}",
                $"won: {JoinSorted(user.ActiveRewards.Select(won => $"{won.SetID}_{won.Level}"))}",
                $"gifts of the calendar: {user.DailyReward.TotalProgress}",
                $"safe: {user.PiggyBankEntity.PiggyBankTotalGemCount}",
                $"album: {features.CardCollectionEntity!.AlbumEntities.Sum(album => album.CategoryEntities.Sum(page => page.TakenCards.Count))}",
                .. user
                    .SeasonPassEntity.Seasons.Where(season => season.Point > 0)
                    .Select(season => $"season: {season.Point} {JoinSorted(season.ClaimedRegularPhases ?? [])}"),
                .. features
                    .RecurringEventEntities.Where(eventRun => eventRun.Step > 1 || eventRun.Progress > 0)
                    .Select(eventRun => $"event {eventRun.ID}: {eventRun.Step} {eventRun.Progress}"),
                .. features
                    .DailyChallengeEntity!.DailyChallengeWeekEntityList.Where(week => week.Progress > 0)
                    .Select(week => $"week: {week.Progress} {week.Step}"),
            ];
            return string.Join('\n', owned.Order(StringComparer.Ordinal));
        }

        /// <summary>
        /// Sorts as text, so "10" comes before "2". Only a stable order matters here, and ordinal
        /// comparison makes it independent of the system's language. Duplicates are kept.
        /// </summary>
        private static string JoinSorted<T>(IEnumerable<T> values) =>
            string.Join(' ', values.Select(thing => $"{thing}").Order(StringComparer.Ordinal));
    }
}
