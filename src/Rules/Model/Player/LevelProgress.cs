namespace RibbonRoom;

/// <summary>Adds XP and raises the player's level.</summary>
public static class LevelProgress
{
    extension(UserEntity user)
    {
        /// <returns>True if this completed the level.</returns>
        public bool AddXPAndGrantRewards(LevelData levelData, int addedXP)
        {
            EventBus<PlayerDataEvents.SavedAmountChanged>.Raise(new(CollectableType.XP, addedXP));
            var isLevelCompleted = user.AddToTotalXPAndTryCompleteLevel(levelData, addedXP);
            if (isLevelCompleted)
                return true;
            if (user.IsLevelUpPending())
                user.AddXPToPendingLevelUp(addedXP);
            else
                user.AddXPWithinLevel(levelData.GetCurrentLevelRow(user), addedXP);
            user.SavePlayerData();
            return false;
        }

        private void AddXPWithinLevel(LevelTableRow currentLevel, int addedXP)
        {
            var grantedRewards = user.GrantLevelRewardsUpToXP(currentLevel, reachedXP: user.LevelXP + addedXP);
            if (grantedRewards != null)
                EventRaiser.RequestRewardsAreaUpdate();
            user.LevelXP += addedXP;
            EventBus<PlayerDataEvents.XpAddedWithinLevel>.Raise(new() { CurrentLevelRow = currentLevel });
        }

        /// <summary>True if this XP completes the level. While the chest of the last level is unopened, no XP does.</summary>
        public bool DoesXPCompleteLevel(LevelTableRow currentLevel, int addedXP) =>
            !user.IsLevelUpPending() && user.LevelXP + addedXP >= currentLevel.TotalXP;

        /// <summary>
        /// Adds XP to the player's total. If the XP is sufficient and the chest of the last level is closed, also completes the current level.
        /// Otherwise, LevelXP does not change.
        /// </summary>
        /// <returns>True if this completed the level.</returns>
        public bool AddToTotalXPAndTryCompleteLevel(LevelData levelData, int addedXP)
        {
            user.TotalXP += addedXP;
            var current = levelData.GetCurrentLevelRow(user);
            var canCompleteLevel = user.DoesXPCompleteLevel(current, addedXP);
            if (canCompleteLevel)
                user.CompleteLevel(current, levelData.GetNextLevelRow(user), addedXP);
            user.SavePlayerData();
            return canCompleteLevel;
        }

        /// <summary>Starts the next level after the player has seen the level-up. XP earned in the meantime counts for the new level.</summary>
        public void AdvanceToNextLevelAndClearPendingLevelUp()
        {
            user.Level++;
            if (user.FindPendingChest()?.NewLevelRow is { } level)
                user.GrantRewardsReachedInNewLevel(level);
            user.ClearPendingLevelUp();
        }

        /// <summary>
        /// Moves the player to another level when the XP table has changed. Also grants the contents of the given chest, with the maximum
        /// amounts of coins and gems.
        /// </summary>
        public void SetLevelAfterXPTableChange(int newLevel, int levelXP, int totalXP, LevelUpReward? reward)
        {
            user.Level = newLevel;
            user.LevelXP = levelXP;
            user.TotalXP = totalXP;
            if (reward?.Rewards != null)
                user.GrantRewardOfSkippedLevelUp(reward, reason: $"level_up_{newLevel - 1}");
        }

        private void GrantRewardOfSkippedLevelUp(LevelUpReward reward, string reason)
        {
            foreach (var item in reward.Rewards)
            {
                LogChange($"item added: {item.ItemSet}_{item.ItemLevel}");
                user.AddWonItem(item.ItemSet, item.ItemLevel, reason, item.Amount);
            }
            foreach (var booster in reward.Boosters?.FindAll(booster => booster.Amount > 0) ?? [])
                LogChange($"booster added with ID: {booster.ID} amount: {booster.Amount}");
            LevelUpRewardGranter.GrantBoosters(reward, reason);
            AddCurrency(CollectableType.Coin, "coin", reward.MaxCoinCount);
            AddCurrency(CollectableType.Gem, "gem", reward.MaxGemCount);
            AddCurrency(CollectableType.Energy, "energy", reward.MaxEnergyCount);

            void AddCurrency(CollectableType currency, string name, int amount)
            {
                if (amount <= 0)
                    return;
                LogChange($"{name} added {amount}");
                CurrentGame.Player!.Wallet.Add(currency, amount, reason);
            }

            static void LogChange(string change) => LogManager.Log($"Rollout operation levelup {change}");
        }

        internal void AddItemOfLevelChest(LevelUpItemReward item, string reason) =>
            user.AddWonItem(item.ItemSet, item.ItemLevel, reason, Math.Max(1, item.Amount));

        private void GrantRewardsReachedInNewLevel(LevelTableRow newLevel)
        {
            int reachedXP = user.LevelXP;
            // LevelXP is set to 0 first, so that no reward of the new level is left out.
            user.LevelXP = 0;
            user.GrantLevelRewardsUpToXP(newLevel, reachedXP);
            user.LevelXP = reachedXP;
        }

        private void CompleteLevel(LevelTableRow completedLevel, LevelTableRow nextLevel, int addedXP)
        {
            var grantedRewards = user.GrantLevelRewardsUpToXP(completedLevel, reachedXP: int.MaxValue);
            user.LevelXP += addedXP - completedLevel.TotalXP;
            user.UnlockBoostersOfLevel(user.Level + 1);
            var chest = LevelUpChestRewardPicker.PickChestContents(completedLevel.LevelUpReward, nextLevel, user.Level);
            user.SavePendingLevelUp(chest, grantedRewards, nextLevel);
            LevelUpRewardGranter.GrantCurrencies(chest, completedPlayerLevel: user.Level);
            user.RaiseLevelIncreasedEvent(nextLevel, chest, grantedRewards);
        }

        private void RaiseLevelIncreasedEvent(LevelTableRow nextLevel, LevelUpReward chest, List<LevelUpItemReward>? regularRewards)
        {
            var levelAfterPopup = user.Level + 1;
            EventBus<PlayerDataEvents.PlayerOrEventLevelIncreased>.Raise(
                new()
                {
                    NewLevelRow = nextLevel,
                    XpInNewLevel = user.LevelXP,
                    GrantedItemRewards = regularRewards,
                    LevelUpReward = chest,
                    NewLevel = levelAfterPopup,
                }
            );
            EventBus<BoardEvents.LevelUpPopupOpening>.Raise(new());
        }
    }
}
