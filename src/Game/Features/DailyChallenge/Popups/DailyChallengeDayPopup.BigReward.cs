/*
 * Shows what the day's big reward contains and whether it is in progress, claimable or claimed.
 * UpdateBigReward reads the state from Day each time, so it must be called again after a claim has
 * changed that state.
 */
namespace RibbonRoom;

// The big reward of the day, with its progress bar and its claim button.
public sealed partial class DailyChallengeDayPopup
{
    private void ShowBigRewardContents()
    {
        var entries = Day.DayConfig.BigReward.GetRewardsWithChestPictures(Day.Content.SpecialChestSprites);
        // If there are too few views, one chest stands for all rewards. With three views, four
        // entries become one chest, and the other two views are hidden.
        if (entries.Count > BigRewardViews.Count)
            entries = [RewardEntry.CreateForChest(0, entries)];
        foreach (var (index, view) in BigRewardViews.Index())
        {
            view.Node.SetActive(index < entries.Count);
            view.ShowReward(entries.ElementAtOrDefault(index), opensTooltip: true);
        }
    }

    private void UpdateBigReward()
    {
        if (Day.IsDayCompleted)
            DailyProgressBar.ProgressText!.Text = Localizer.GetText("key_completed");
        else
            DailyProgressBar.UpdateProgressText();
        InformationText.Text = Localizer.Instance.GetLocalizedStringFromDailyChallengeTable(
            Day.ID,
            Day.AreAllTaskRewardsClaimed ? "key_daily_challenge_main_information_complete" : "key_daily_challenge_main_information_default"
        );
        BigRewardCheckMark.SetActive(Day.IsDayCompleted);
        DailyProgressBar.Node.SetActive(!Day.IsBigRewardClaimable);
        UpdateBigRewardClaimButton();
    }

    private void UpdateBigRewardClaimButton()
    {
        var button = BigRewardClaimButton.Node;
        // The button's active state serves as the last shown state, so repeated calls do not
        // restart the animation.
        if (Day.IsBigRewardClaimable == button.Active)
            return;
        button.SetActive(Day.IsBigRewardClaimable);
        _bigRewardClaimButtonAnimation?.Kill();
        if (Day.IsBigRewardClaimable)
            _bigRewardClaimButtonAnimation = AnimationPreset.GetByName("PopIn").StartAnimation(button).OnComplete(StartPulse);

        // The pulse replaces the finished animation in the field, so that the next change of state
        // can stop it with Kill.
        void StartPulse() => _bigRewardClaimButtonAnimation = AnimationPreset.GetByName("Pulse").StartAnimation(button);
    }
}
