namespace Tests;

/// <summary>Brings a game to the level, day and screen at which a test starts.</summary>
internal static class HeadlessGameTestExtensions
{
    extension(HeadlessGame game)
    {
        /// <summary>Starts the game, raises the player to a level without introductions, and restarts it.</summary>
        /// <param name="secondsLater">The time between the first start and the restart.</param>
        /// <param name="isStarterPackOffered">True if the starter pack is still offered. Its popup can open before others.</param>
        /// <param name="uncompletedTutorialSteps">
        /// The tutorial steps that are not completed yet. If empty, the tutorial is left as it is.
        /// </param>
        public void StartAtLevel(
            int playerLevel,
            double secondsLater = 0,
            bool isStarterPackOffered = false,
            params int[] uncompletedTutorialSteps
        )
        {
            game.Start();
            game.User.Level = playerLevel;
            if (uncompletedTutorialSteps.Length > 0)
            {
                // The later steps occur again in the tutorials of several features.
                var steps = Enum.GetValues<TutorialStepId>().Where(step => step < TutorialStepId.FeatureBegins);
                foreach (var step in steps.Where(step => !uncompletedTutorialSteps.Contains((int)step)))
                    game.GameRoot.PlayerSave.CompleteTutorialStep(step);
                // The popup of the daily reward must not interrupt the tutorial.
                const int HundredDays = 100 * 86_400;
                var calendar = game.User.DailyReward;
                calendar.TotalProgress = 1;
                calendar.CurrentStartTimeSecond = DateUtils.GetCurrentUnixMilliseconds() / 1000 + HundredDays;
            }
            game.SkipIntroductionPopups();
            if (!isStarterPackOffered)
                game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
            game.Restart(secondsLater);
        }

        /// <summary>No new tutorial topic starts until the player has served a customer, as if another topic had just been taught.</summary>
        public void DelayNewTutorialTopics()
        {
            var player = game.GameRoot.PlayerSave;
            player.LastLesson = new()
            {
                Topic = (int)TutorialStepId.FirstJelly,
                EndedAt = DateUtils.GetCurrentUnixMilliseconds(),
                CustomersServed = player.BoardTask.TotalCompletedTaskCount,
            };
        }

        /// <summary>Starts on a Sunday as a player of level 16, with all features and a payment store.</summary>
        /// <param name="screen">"home" or "board".</param>
        /// <returns>The popups that can be opened on that screen.</returns>
        public IEnumerable<(string Name, Action Open)> StartWithAllFeaturesAndGetPopups(string screen)
        {
            // The virtual clock starts on a Wednesday.
            const double ElevenDays = 11 * 86_400;
            AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
            HeadlessGame.SetPaymentStoreEnabled(true);
            game.Start().SetPlayerLevelAndBoosters(16, 3);
            game.Restart(ElevenDays);
            game.ClosePopupsUntil(() => false);
            if (screen == "home")
                game.GoHomeAndClosePopupsUntil(() => false);
            return screen == "home" ? PopupOpeners.GetHomePopupOpeners(game) : PopupOpeners.GetBoardPopupOpeners(game);
        }

        /// <summary>Goes to the home screen and closes popups until the condition is true or no popup is left.</summary>
        /// <returns>Whether the condition is true.</returns>
        public bool GoHomeAndClosePopupsUntil(Func<bool> condition)
        {
            game.RunFor(1);
            if (game.ScreenName == "board")
                game.Tap("HomeButton");
            game.RunUntil(() => game.ScreenName == "home");
            return game.ClosePopupsUntil(condition);
        }

        /// <summary>Opens the home screen, and closes popups until one of this type is open or none is left.</summary>
        public bool GoHomeAndClosePopupsUntil<T>()
            where T : BasePopup => game.GoHomeAndClosePopupsUntil(() => game.PopupName == typeof(T).Name);

        /// <summary>Closes popups until the condition is true or no popup is left.</summary>
        /// <returns>Whether the condition is true.</returns>
        public bool ClosePopupsUntil(Func<bool> condition)
        {
            game.RunFor(3);
            for (var tries = 0; tries < 12 && !(game.AcceptsInput && (condition() || game.PopupName == "none")); tries++, game.RunFor(2))
                if (game.AcceptsInput)
                    game.CloseTopPopup();
            return condition();
        }

        /// <summary>Simulates a crash after all changes were saved.</summary>
        public void SaveThenCrashAndRestart()
        {
            game.RunFrames(2);
            KeyValueStore.Flush();
            game.SimulateCrash();
            game.Start();
        }
    }
}
