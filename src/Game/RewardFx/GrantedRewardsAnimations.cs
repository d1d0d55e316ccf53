namespace RibbonRoom;

/// <summary>
/// Shows granted rewards. After each grant, call <see cref="FlyToCounters"/> or <see cref="ShowThenFly"/>, because the counters change when
/// the rewards fly to them.
/// </summary>
public static class GrantedRewardsAnimations
{
    private static RewardFlights RewardFlights => CurrentGame.RewardFlights;

    extension(GrantedRewards)
    {
        /// <summary>Starts the flight of all queued rewards.</summary>
        /// <inheritdoc cref="FlyToCounters"/>
        public static void FlyQueuedRewards(Action? onAllLanded = null, bool allowsPlayerInput = false) =>
            RewardFlights.FlyQueuedRewards(onAllLanded, allowsPlayerInput || onAllLanded == null);
    }

    extension(GrantedRewards granted)
    {
        /// <summary>Lets the rewards appear in the center of the screen and fly to their counters.</summary>
        /// <param name="onAllLanded">Called once when all rewards have landed.</param>
        public void FlyToCounters(Action? onAllLanded = null, bool allowsPlayerInput = false)
        {
            Log.RunAndLogErrors(() => granted.QueueForFlight());
            GrantedRewards.FlyQueuedRewards(onAllLanded, allowsPlayerInput);
        }

        /// <summary>Adds the rewards to the next flight, which starts when the popup calls <see cref="FlyQueuedRewards"/>.</summary>
        public void QueueForFlight()
        {
            if (!granted.IsQueuedForFlight)
                RewardFlights.QueueRewards(granted.Rewards);
            granted.IsQueuedForFlight = true;
        }

        /// <summary>Waits until the player is idle and no popup is open, then shows the rewards.</summary>
        public async Task ShowWhenPlayerIsIdle(RewardPresentationOptions options)
        {
            if (granted.Rewards.Count == 0)
                return;
            await Async.WaitUntil(
                () => PurchaseProcess.CanGrantPurchases() && ScreenIdleCheck.IsScreenIdleWithoutPopup,
                GameRoot.Instance.DestroyToken
            );
            granted.ShowThenFly(options);
        }

        /// <summary>Shows the rewards above an open popup. They fly later, when the popup calls <see cref="FlyQueuedRewards"/>.</summary>
        public Task ShowAndQueueForFlight(RewardPresentationOptions options, CancellationToken cancellationToken)
        {
            granted.QueueForFlight();
            if (!granted.HasRewardsToShow(options))
                return Task.CompletedTask;
            RewardPresentationOpener.OpenRewardPresentation(granted.Rewards, options, () => { });
            return Async.WaitUntil(() => !PopupManager.IsPopupActive<RewardPresentationPopup>(), cancellationToken);
        }

        /// <summary>Shows the rewards on a separate screen. They fly when the player closes it.</summary>
        /// <param name="onAllLanded">Called once when all rewards have landed.</param>
        public void ShowThenFly(RewardPresentationOptions? options = null, Action? onClosed = null, Action? onAllLanded = null)
        {
            bool isFinished = false;
            try
            {
                if (granted.HasRewardsToShow(options))
                    RewardPresentationOpener.OpenRewardPresentation(granted.Rewards, options ?? new(), FinishShow);
                else
                    FinishShow();
            }
            catch (Exception failure)
            {
                // The caller waits for the end of the presentation, so it must also end if it has failed.
                Log.Exception(failure);
                FinishShow();
            }

            void FinishShow()
            {
                if (isFinished)
                    return;
                isFinished = true;
                Log.RunAndLogErrors(onClosed);
                granted.FlyToCounters(onAllLanded);
            }
        }

        private bool HasRewardsToShow(RewardPresentationOptions? options) =>
            granted.Rewards.Count > 0 || options?.RewardsForDisplayOnly.Count > 0;
    }
}
