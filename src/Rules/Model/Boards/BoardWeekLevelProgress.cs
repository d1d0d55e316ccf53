namespace RibbonRoom;

/// <summary>
/// Adds points and completes the levels of a board week. The number of the current level increases only after the player has seen the chest
/// of the completed level.
/// </summary>
public static class BoardWeekLevelProgress
{
    extension(BoardWeekEntity eventRun)
    {
        /// <summary>Grants the rewards of a task. Its points can complete the level.</summary>
        public void GrantTaskRewards(BoardData boardData, CustomerTask completedTask, LevelData levelData)
        {
            eventRun.SaveChestsAndRequiredPoints(levelData);
            var level = levelData.GetCurrentLevelRow(eventRun);
            var nextLevel = levelData.GetNextLevelRow(eventRun);
            (completedTask.ExtraItems ?? []).GrantReward("board_event_task");
            var itemReward = completedTask.ItemRewards?.FirstOrDefault();
            if (itemReward != null)
                eventRun.GrantRewardItem(boardData, itemReward, $"item_task_{completedTask.TaskNo}");
            if (eventRun.IsCurrentLevelCompleted())
            {
                // If the level is completed and its chest has yet to be opened, these points count for the next level.
                eventRun.AddPointsForNextLevel(completedTask.XP);
                return;
            }
            var isFinalLevel = eventRun.Step >= levelData.CreateLevelsOfEventRun(eventRun).Count;
            eventRun.AddPointsAndGrantRewards(boardData, level, nextLevel, completedTask.XP, itemReward, isFinalLevel);
        }

        /// <summary>True if these points complete the level. While the chest of the last level is unopened, no points do.</summary>
        public bool DoPointsCompleteLevel(LevelTableRow currentLevel, int points) =>
            !eventRun.IsCurrentLevelCompleted() && eventRun.Progress + points >= currentLevel.TotalXP;

        private void AddPointsAndGrantRewards(
            BoardData boardData,
            LevelTableRow level,
            LevelTableRow nextLevel,
            int points,
            LevelUpItemReward? itemReward,
            bool isFinalLevel
        )
        {
            var regularRewards = eventRun.GrantRewardsReachedInLevel(
                boardData,
                level,
                previousXP: eventRun.Progress,
                newXP: eventRun.Progress + points
            );
            var completesLevel = eventRun.DoPointsCompleteLevel(level, points);
            eventRun.Progress += points;
            if (completesLevel)
            {
                eventRun.Progress -= level.TotalXP;
                var stepAfterChestIsClaimed = eventRun.Step + 1;
                if (isFinalLevel)
                    eventRun.CompleteFinalLevel(level.LevelUpReward);
                else
                    eventRun.SavePendingLevelUp(level.LevelUpReward, regularRewards, nextLevel);
                LevelUpRewardGranter.GrantCurrencies(level.LevelUpReward, eventRun);
                EventBus<PlayerDataEvents.PlayerOrEventLevelIncreased>.Raise(
                    new(eventRun, nextLevel, eventRun.Progress, regularRewards, level.LevelUpReward, stepAfterChestIsClaimed, itemReward)
                );
                EventBus<BoardEvents.LevelUpPopupOpening>.Raise(new());
            }
            else
                EventBus<PlayerDataEvents.XpAddedWithinLevel>.Raise(new(eventRun, level, itemReward));
            eventRun.SavePlayerData();
        }

        // The chest of the final level is claimed at once, because the event's board closes after it.
        private void CompleteFinalLevel(LevelUpReward chest)
        {
            eventRun.CompleteAllLevels();
            eventRun.ClaimLevelChest(board: null, chest, AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text);
        }

        private void SavePendingLevelUp(LevelUpReward chest, List<LevelUpItemReward>? regularRewards, LevelTableRow nextLevel)
        {
            eventRun.TempLevelUpGameplayReward = chest;
            eventRun.TempLevelUpGameplayPopupInfo = new()
            {
                TempLevelUpReward = chest,
                ExtraXp = eventRun.Progress,
                RegularRewardsGained = regularRewards,
                NewLevelData = nextLevel,
                Set = true,
            };
        }

        private void AddPointsForNextLevel(int points)
        {
            eventRun.Progress += points;
            eventRun.TempLevelUpGameplayPopupInfo.ExtraXp = eventRun.Progress;
            EventRaiser.RequestRewardsAreaUpdate();
            eventRun.SavePlayerData();
        }

        /// <summary>
        /// Grants the items and boosters in the chest of a completed level, also if the event ends before the player opens it. The chest's
        /// currencies were already granted when the level was completed. Points that the player has earned since then count for the next
        /// level, whose rewards are granted as well.
        /// </summary>
        /// <param name="board">Null if the event has ended.</param>
        public void ClaimLevelChest(BoardData? board, LevelUpReward? chest, string boosterReason) =>
            SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
            {
                runStep(() => eventRun.AdvanceToNextLevel(board));
                string itemTrigger =
                    AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text + (eventRun.IsAllLevelsCompleted ? $"_{eventRun.Step}" : "");
                LevelUpRewardGranter.GrantItemsBoostersAndUnlimitedEnergy(
                    chest,
                    item => eventRun.GrantRewardItem(board, item, itemTrigger),
                    boosterReason,
                    runStep
                );
                eventRun.ClearPendingLevelUp();
                runStep(eventRun.SavePlayerData);
            });

        private void AdvanceToNextLevel(BoardData? board)
        {
            if (!eventRun.IsAllLevelsCompleted)
                eventRun.Step++;
            if (eventRun.FindPendingChest()?.NewLevelRow is { } newLevel)
                eventRun.GrantRewardsReachedInLevel(board, newLevel, previousXP: 0, newXP: eventRun.Progress);
        }

        /// <summary>
        /// Grants the chest of a completed level if the player had not opened it when the game was closed or the event ended.
        /// </summary>
        public void ClaimPendingLevelChest(BoardData? board)
        {
            if (eventRun.TempLevelUpGameplayPopupInfo.Set)
                eventRun.ClaimLevelChest(
                    board,
                    eventRun.FindPendingChest()?.ChestContents,
                    AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text
                );
        }

        public void CompleteAllLevels()
        {
            eventRun.IsEventFinished = true;
            eventRun.IsFinishPopupShown = false;
            eventRun.IsAllLevelsCompleted = true;
            eventRun.SavePlayerData();
        }

        private void ClearPendingLevelUp()
        {
            eventRun.TempLevelUpGameplayReward = eventRun.TempLevelUpGameplayPopupInfo.TempLevelUpReward = null;
            eventRun.TempLevelUpGameplayPopupInfo.Set = eventRun.TempLevelUpGameplayPopupInfo.PrePopup = false;
        }

        /// <summary>Grants the rewards between <paramref name="previousXP"/> and <paramref name="newXP"/> points of the level.</summary>
        private List<LevelUpItemReward>? GrantRewardsReachedInLevel(BoardData? boardData, LevelTableRow level, int previousXP, int newXP)
        {
            var earned = level.RegularRewards.FindAll(reward => reward.RequiredXP > previousXP && reward.RequiredXP <= newXP);
            earned.ForEach(reward => eventRun.GrantRewardItem(boardData, reward, ""));
            return earned is [] ? null : earned;
        }
    }
}
