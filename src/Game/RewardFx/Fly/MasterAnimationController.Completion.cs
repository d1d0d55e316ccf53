/*
 * Decides what follows when a set of reward flights is over. EndSet releases the input hold once
 * nothing is animating, lets popups open and raises WaitingRewardAnimationComplete as non-regular,
 * which can only bring up the feature buttons. A regular call, such as the one from
 * HandleWaitingRewards, can also fly the rewards of a waiting level-up, and these form a new set
 * that ends in EndSet again. The input hold is kept as long as _sets has entries or a flight is
 * animating.
 */
using Flight = RibbonRoom.AnimatedRewardItemRunTimeData.SingleAnimatedRewardRunTimeData;
using MainRunTimeData = RibbonRoom.AnimatedRewardItemRunTimeData.MainRewardAnimationsRunTimeData;

namespace RibbonRoom;

// What follows a flight: the input comes back, popups open, a level-up is shown or its rewards fly.
public sealed partial class MasterAnimationController : IEventReceiver<MetaEvent.WaitingRewardAnimationComplete>
{
    /// <summary>The chest of a completed level has been dismissed and its rewards have not flown yet.</summary>
    private static bool LevelUpRewardsWait =>
        MasterController.Instance
            is { WaitingLevelUpDismissEvent.NewLevelData: not null, BoardEntity.User.TempLevelUpPopupInfo.Set: false };

    /// <summary>Flies what a level-up has left waiting, and then lets the home screen go on.</summary>
    public void HandleWaitingRewards() =>
        OnEvent(new MetaEvent.WaitingRewardAnimationComplete { WaitingLevelUpReward = LevelUpRewardsWait });

    public void OnEvent(MetaEvent.WaitingRewardAnimationComplete e)
    {
        LogManager.Log($"WaitingRewardAnimationComplete waiting levelup: {e.WaitingLevelUpReward}");
        // The order of the tests matters. A regular event with an icon goes straight to the
        // feature buttons and skips ProcessRegularRewardAnimationComplete. Without an icon that
        // method runs on the board too, because IsMeta is tested after it.
        bool featureButtonsFollow = e.IsNonRegular
            ? IsMeta
            : e.IconType != FeatureIconType.NONE || (!ProcessRegularRewardAnimationComplete() && IsMeta);
        if (featureButtonsFollow)
            EventBus<MetaEvent.ProcessFeatureButtons>.Raise(new(e.IconType, e.IsNonRegular));
    }

    /// <summary>True when it started something or something is still going.</summary>
    private bool ProcessRegularRewardAnimationComplete()
    {
        // Level-up rewards come before the release of the hold, so the input does not come back
        // between the level-up and its flights.
        if (LevelUpRewardsWait)
        {
            AnimateLevelUpRewards(MasterController.Instance!);
            return true;
        }

        TutorialController.Instance.EndLevelUp();
        if (_sets.Count > 0)
        {
            LogManager.Log("Input not changed. Waiting next tier ");
            return true;
        }

        _hold?.Dispose();
        return false;
    }

    private void AnimateLevelUpRewards(MasterController master)
    {
        var levelUp = master.WaitingLevelUpDismissEvent;
        var chest = levelUp.LevelUpReward;
        // Without a current board the main board supplies the set ids.
        var board = _boardData ?? master.MainBoardData;
        List<RewardData> rewards = [];

        if (levelUp.IsEvent && master.BoardEntity?.User.WaitingEventRewardData is { Count: > 0 } eventRewards)
        {
            rewards.AddRange(eventRewards);
            // The old marks are removed because only the final entry of the combined list may end
            // the set as last.
            rewards.ForEach(reward => reward.Last = false);
            // The entries are already copied into the new list, so the waiting list can be
            // emptied; saving afterwards stores it empty.
            eventRewards.Clear();
            EventBusRaiser.SaveBoard();
        }

        // A missing chest adds nothing, and an item amount of 0 still flies as 1.
        foreach (var item in chest?.Rewards ?? [])
            rewards.Add(RewardData.GetItemRewardData(board, item.ItemSet, item.ItemLevel, Math.Max(1, item.Amount), forceAsItem: true));
        foreach (var booster in chest?.Boosters ?? [])
            rewards.Add(RewardData.GetBoosterRewardData(booster.ID, booster.Amount));
        AddCurrency(board.GemSetID, levelUp.GemReward);
        AddCurrency(board.EnergySetID, levelUp.EnergyReward);
        AddCurrency(board.CoinSetID, levelUp.CoinReward);
        if (chest is { UnlimitedEnergyLevel: >= 1 })
        {
            // The hold is lifted by ResumeUnlimitedEnergy when UnlimitedEnergyAnimationFinished is
            // handled.
            master.HoldUnlimitedEnergy();
            rewards.Add(new(unlimitedEnergy: true));
        }

        if (rewards.Count > 0)
            rewards[^1].Last = true;
        // LevelUpRewardsWait depends on NewLevelData, so the waiting level is cleared before the
        // flights are set up; otherwise the next regular event could fly the same rewards again.
        master.ClearWaitingNewLevelData();
        InitializeRewardAnimations(
            new()
            {
                rewardDataList = rewards,
                singleRunTimeData = new()
                {
                    inputActiveEnd = true,
                    levelUp = true,
                    isEvent = levelUp.IsEvent,
                },
            }
        );

        // Skips amounts of 0 or less, so a level without gems, for instance, starts no empty
        // flight.
        void AddCurrency(int setId, int amount)
        {
            if (amount >= 1)
                rewards.Add(RewardData.GetCollectableRewardData(board, setId, amount));
        }
    }

    /// <summary>Runs once for every set, after all its flights. Only a set with a reward marked last is announced as complete.</summary>
    private void EndSet(RewardSet set)
    {
        // The flight is a copied struct, so setting meta here leaves the set's request as it was.
        // It reflects the screen shown at landing, not at launch.
        var flight = set.Request.singleRunTimeData;
        flight.meta = IsMeta;
        var user = Live.Player?.User;
        // A level-up set is announced even if none of its rewards is marked last, as when its list
        // is empty.
        bool announce = set.HasLast || flight.levelUp;
        if (announce)
            EventBusRaiser.RewardAnimationStatusChange(isStart: false);
        if (!Animating)
            _hold?.Dispose();

        // The level-up popup takes precedence: the method returns before other popups are invoked
        // and before the completion event is raised.
        if (flight.isGoingLevelUp && user is { TempLevelUpPopupInfo.Set: true })
        {
            MasterController.Instance!.UserXPController.OpenLevelUpPopup();
            return;
        }

        // Waiting feature animations hold back the ordinary popups, but only at home and only for
        // an announced set.
        bool featuresFollow = announce && flight.meta && user?.HasWaitingAnimations(flight.levelUp, flight.isEventLevelUp) == true;
        if (flight.isPrizeWheel && flight.inputActiveEnd)
            PopupManager.InvokePopups();
        else if (!featuresFollow && !flight.newItemBox)
            PopupManager.InvokePopupsTryBlockInputWithDelay(flight);

        if (announce)
        {
            // Only a regular level-up seen at home asks for the crown; an event level-up or one on
            // the board passes NONE.
            var icon = flight is { meta: true, levelUp: true, isEvent: false } ? FeatureIconType.CROWN : FeatureIconType.NONE;
            EventBusRaiser.RewardAreaUIUpdate();
            // Being non-regular, this event does not start waiting level-up rewards itself, even
            // when its flag says they wait.
            EventBus<MetaEvent.WaitingRewardAnimationComplete>.Raise(new(LevelUpRewardsWait, IsNonRegular: true, icon));
        }

        PopupManager.Service.SetActiveAllPopups(true);
    }

    /// <summary>
    /// Tells the counters whether rewards are still on their way. A level-up that is pending or not
    /// yet dismissed counts as well, because its rewards have not flown.
    /// </summary>
    private void WatchCounters()
    {
        if (MasterController.Instance is not { BoardEntity.User: { } user } master)
            return;
        bool underway =
            Animating
            || Flier.Airborne > 0
            || _waiting.Count > 0
            || user.TempLevelUpPopupInfo.Set
            || master.WaitingLevelUpDismissEvent.NewLevelData is not null
            || !Moment.IsFree;
        master.TopCollectableController.Watch(underway, Time.Delta);
    }
}
