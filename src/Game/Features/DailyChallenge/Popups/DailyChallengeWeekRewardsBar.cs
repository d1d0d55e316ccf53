/*
 * Draws the weekly track and lets newly earned points fly into it. Initialize takes the week from
 * the day, hides the bar if there is none, and otherwise places one view above the bar for each
 * reward. FlyPointsToBar splits points into pieces, and each landing raises the label and the bar.
 * Initialize comes first and runs once per bar, since it adds a click handler and appends to the
 * reward views that MarkRewardClaimed looks up.
 */
namespace RibbonRoom;

/// <summary>The rewards of the week along a progress bar.</summary>
public sealed class DailyChallengeWeekRewardsBar : Component
{
    private const int PointFlightCount = 3;
    private const float SecondsBetweenPointFlights = 0.1f,
        MaxRewardPositionAsBarFraction = 0.98f;

    public FeatureCountdownView Countdown = null!;
    public Button InfoButton = null!;
    public ProgressBar WeeklyProgressBar = null!;
    public Node PointsIcon = null!;
    public Label PointsText = null!;
    public Node RewardViewsParent = null!;

    private readonly List<DailyChallengeWeekRewardView> _rewardViews = [];
    private DailyChallengeWeekHandler? _week;
    /// <summary>
    /// What the player sees, not what is saved: it trails the saved progress until the pieces have
    /// landed.
    /// </summary>
    private int _shownPoints;

    /// <summary>Splits the points into increasing parts: 10 points in three parts are 2, 3 and 5.</summary>
    public static List<int> SplitPointsAmongFlights(int points, int flightCount)
    {
        // The weights are ln 2, ln 3, ln 4 and so on; ln 1 is 0 and would leave the first flight
        // empty. For 10 points in three, 2.18, 3.46 and 4.36 are cut to 2, 3 and 4, which is 9.
        var weights = Enumerable.Range(2, flightCount).Select(number => Math.Log(number)).ToList();
        var shares = weights.ConvertAll(weight => (int)(points * weight / weights.Sum()));
        var pointsLostByRounding = points - shares.Sum();
        // The last share takes the missing 1 and becomes 5, so the shares add up to the points.
        // This needs a flightCount of at least 1.
        shares[^1] += pointsLostByRounding;
        return shares;
    }

    public void Initialize(DailyChallengeDayHandler day)
    {
        _week = day.WeekHandler;
        Node.SetActive(_week != null);
        if (_week == null)
            return;
        InfoButton.Clicked += () =>
            PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeForWeekRewards(day), "DailyChallengeWeekInfoPopup");
        _shownPoints = _week.SavedWeek.Progress;
        WeeklyProgressBar.Initialize(_week.PointsForFinalReward, _shownPoints);
        PointsText.Text = NumberFormatter.Format(_shownPoints);
        var chests = DailyChallengeContent.ReadWeekChestPictures();
        foreach (var (index, reward) in _week.Rewards.Index())
        {
            var step = ViewFactory.Create<DailyChallengeWeekRewardView>(nameof(DailyChallengeWeekRewardView), RewardViewsParent);
            step.Initialize(_week, index, chests);
            PlaceRewardAboveBar(step.Node, (float)reward.NeededPoint / _week.PointsForFinalReward);
            _rewardViews.Add(step);
        }
    }

    private static void PlaceRewardAboveBar(Node rewardNode, float barFraction)
    {
        // Both anchors are the same point, so the view keeps its fraction whatever the bar's
        // width. A reward at half the points sits at 0.5, while the final one, at 1, is held back
        // to 0.98.
        rewardNode.AnchorMin = new(Math.Min(barFraction, MaxRewardPositionAsBarFraction), 0.5f);
        rewardNode.AnchorMax = rewardNode.AnchorMin;
        rewardNode.AnchoredPosition = Vector2.Zero;
    }

    /// <summary>Flies the points from a task row to the progress bar.</summary>
    public async Task FlyPointsToBar(Node sourceNode, int points)
    {
        // Equal numbers mean there is no progress left to show, so no piece flies.
        if (_week == null || _week.SavedWeek.Progress == _shownPoints)
            return;
        int newPoints = _week.SavedWeek.Progress;
        // Read once before the waits, so that later pieces leave from the same spot even if the
        // row has moved.
        var start = sourceNode.WorldPosition;
        // Small amounts give empty shares: 1 point splits into 0, 0 and 1 and flies as a single
        // piece.
        var pieces = SplitPointsAmongFlights(points, PointFlightCount).Where(share => share > 0).ToList();
        List<Task> flights = [];
        foreach (int share in pieces)
        {
            // Not awaited here, so the next piece starts while this one is still in the air; the
            // wait for them all comes after the loop.
            flights.Add(FlyPieceToBar(start, share, maxShownPoints: newPoints));
            await Async.Delay(SecondsBetweenPointFlights, DestroyToken);
        }
        await Task.WhenAll(flights);
    }

    /// <summary>
    /// Rewards are numbered from 1, the views from 0.
    /// </summary>
    public void MarkRewardClaimed(int rewardNumber) => _rewardViews[rewardNumber - 1].MarkClaimed();

    protected override void Update()
    {
        if (_week == null)
            return;
        // Once the last reward is claimed the finished text replaces the countdown, even if the
        // week still has time left.
        if (_week.AreAllRewardsClaimed)
            Countdown.ShowFinishedText();
        else
            Countdown.UpdateZeroPaddedCountdownText(_week.MsUntilEnd);
    }

    private async Task FlyPieceToBar(Vector2 startPosition, int points, int maxShownPoints)
    {
        var piece = ViewFactory.Create<Picture>("DailyChallengePoint", Node.Parent!).Node;
        piece.WorldPosition = startPosition;
        await AnimationPreset.GetByName("ChallengePointHop").StartAnimation(piece, PointsIcon.WorldPosition).WaitForEnd(DestroyToken);
        piece.Destroy();
        SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        _ = AnimationPreset.GetByName("Punch").StartAnimation(PointsIcon);
        // The cap keeps the label from passing the saved progress: with 8 shown, 10 saved and
        // pieces of 2, 3 and 5, the label reads 10 after the first landing and stays there.
        _shownPoints = Math.Min(maxShownPoints, _shownPoints + points);
        PointsText.Text = NumberFormatter.Format(_shownPoints);
        await WeeklyProgressBar.AnimateToValueAndWait(_shownPoints);
    }
}

/// <summary>A reward on the track of the week, with the points that it needs.</summary>
public sealed class DailyChallengeWeekRewardView : Component
{
    public RewardView RewardImage = null!;
    public Label TargetPointsText = null!;
    public Node CheckMarkImage = null!;

    public void Initialize(DailyChallengeWeekHandler week, int rewardIndex, Dictionary<int, string> chestPicturesById)
    {
        RewardImage.ShowReward(week.Rewards[rewardIndex].CombineRewardsIntoSingleEntry(chestPicturesById), opensTooltip: true);
        TargetPointsText.Text = NumberFormatter.Format(week.Rewards[rewardIndex].NeededPoint);
        // Step is the number of the next reward to claim, counted from 1: at Step 3 the rewards at
        // index 0 and 1 are checked, the one at index 2 is not.
        UpdateCheckMark(rewardIndex + 1 < week.SavedWeek.Step);
    }

    public void MarkClaimed()
    {
        UpdateCheckMark(isClaimed: true);
        _ = AnimationPreset.GetByName("PopIn").StartAnimation(CheckMarkImage);
        SoundEffects.Play(SoundController.Sounds.MetaTaskTick);
    }

    private void UpdateCheckMark(bool isClaimed)
    {
        // One flag drives both, so the check mark takes the place of the amount.
        CheckMarkImage.SetActive(isClaimed);
        RewardImage.AmountText.Node.SetActive(!isClaimed);
    }
}
