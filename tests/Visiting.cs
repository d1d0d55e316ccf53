namespace Tests;

/// <summary>How a test comes to the point in a player's life at which its feature begins.</summary>
internal static class Visiting
{
    extension(HeadlessGame game)
    {
        /// <summary>Begins a game, and comes back to it as a player of that level.</summary>
        /// <param name="secondsLater">From the bench's first day to this one.</param>
        /// <param name="starterPack">Whether it is still on offer, and with it in the way of others.</param>
        /// <param name="toLearn">The lessons that she has not had yet, where the game teaches.</param>
        public void ReturnAt(int level, double secondsLater = 0, bool starterPack = false, params int[] toLearn)
        {
            game.Start();
            game.User.Level = level;
            if (toLearn.Length > 0)
            {
                // From 1000 on they are steps that an event repeats each time.
                foreach (
                    var lesson in Enum.GetValues<TutorialStepId>().Where(lesson => (int)lesson < 1000 && !toLearn.Contains((int)lesson))
                )
                    game.Master.BoardEntity.CompleteTutorialStep(lesson);
                // The next daily gift is far off, so the calendar stays out of the lessons.
                var calendar = game.User.DailyReward;
                (calendar.TotalProgress, calendar.CurrentStartTimeSecond) = (1, DateUtils.GetCurrentMilliseconds() / 1000 + 100 * 86400);
            }
            game.SkipIntroductions();
            if (!starterPack)
                game.Master.BoardEntity.GetShopEntity().DisableStarterPack();
            game.Restart(secondsLater);
        }

        /// <summary>As a player of some standing on a Sunday, with all features and a store, at home or on the board.</summary>
        /// <returns>The popups that can be called up there.</returns>
        public IEnumerable<(string Name, Action Open)> ArriveForTour(string place)
        {
            const double WeekAndSunday = 11 * 86400;
            Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
            HeadlessEngine.SetPaymentStoreOpen(true);
            game.Start().SetLevelAndBoosters(16, 3);
            game.Restart(WeekAndSunday);
            game.ListenFor(() => false);
            if (place == "home")
                game.ComeHomeTo(() => false);
            return place == "home" ? PopupOpeners.GetHomePopups(game) : PopupOpeners.GetBoardPopups(game);
        }

        /// <summary>Goes home and closes what others have to say, until this has come up or all is quiet.</summary>
        public bool ComeHomeTo(Func<bool> isUp)
        {
            game.RunFor(1);
            if (game.ScreenName == "board")
                game.Tap("HomeButton");
            game.RunUntil(() => game.ScreenName == "home");
            return game.ListenFor(isUp);
        }

        /// <inheritdoc cref="ComeHomeTo(HeadlessGame, Func{bool})"/>
        public bool ComeHomeTo<T>()
            where T : BasePopup => game.ComeHomeTo(() => game.PopupName == typeof(T).Name);

        /// <summary>Closes what others have to say, until this has come up or all is quiet.</summary>
        public bool ListenFor(Func<bool> isUp)
        {
            game.RunFor(3);
            for (var tries = 0; tries < 12 && !(game.AcceptsInput && (isUp() || game.PopupName == "none")); tries++, game.RunFor(2))
                if (game.AcceptsInput)
                    game.CloseTopPopup();
            return isUp();
        }

        /// <summary>Crashes with all that was saved so far on the disk, and starts again.</summary>
        public void CrashWhenSaved()
        {
            game.RunFrames(2);
            Store.Flush();
            game.SimulateCrash();
            game.Start();
        }
    }
}
