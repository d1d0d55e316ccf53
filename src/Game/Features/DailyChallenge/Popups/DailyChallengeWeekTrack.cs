/*
 * Keeps the week's bar, its label and its prizes in step with the points a player collects.
 * Initialize reads the week from the day and builds a step for each reward, or switches the whole
 * track off when the day has no week. Collect sends out pieces through Fly, and each one adds its
 * share to _shownPoints as it lands, so the display catches up with the stored progress bit by
 * bit. Initialize is to be called once, before Collect or Tick, because it subscribes to the
 * button and fills the list of steps.
 */
namespace RibbonRoom;

/// <summary>The week's prizes along a bar, into which the points of each claimed task hop.</summary>
public sealed class DailyChallengeWeekTrack : Component
{
    private const int PieceCount = 3;
    private const float PieceInterval = 0.1f,
        LastStepPlace = 0.98f;

    public CountdownBackgroundController Countdown = null!;
    public Button InfoButton = null!;
    public ProgressBar WeeklyProgressBar = null!;
    public Node WeeklyImage = null!;
    public Label PointsText = null!;
    public Node StepRewardParent = null!;

    private readonly List<DailyChallengeWeekStep> _steps = [];
    private DailyChallengeWeekHandler? _week;
    private int _shownPoints;

    /// <summary>The shares grow, so that the last piece lands with the most: 10 in three are 2, 3 and 5.</summary>
    public static List<int> Split(int points, int pieces)
    {
        // Counting from 2 gives each piece a weight above zero, and a larger one than the piece
        // before.
        var weights = Enumerable.Range(2, pieces).Select(number => Math.Log(number)).ToList();
        var shares = weights.ConvertAll(weight => (int)(points * weight / weights.Sum()));
        // Casting to int drops fractions, and the last share makes up for them. 5 points in three
        // give 1.09, 1.73 and 2.18, cut to 1, 1 and 2; the missing 1 makes the last 3. With no
        // pieces there is no last share, so pieces must be 1 or more.
        shares[^1] += points - shares.Sum();
        return shares;
    }

    public void Initialize(DailyChallengeDayHandler day)
    {
        _week = day.Week;
        Node.SetActive(_week != null);
        if (_week == null)
            return;
        InfoButton.Clicked += () =>
            PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeWeek(day), "DailyChallengeWeekInfoPopup");
        _shownPoints = _week.Entity.Progress;
        WeeklyProgressBar.Initialize(_week.Goal, _shownPoints);
        PointsText.Text = $"{_shownPoints}";
        var chests = DailyChallengeConcept.ReadWeekChests();
        foreach (var (index, reward) in _week.Rewards.Index())
        {
            var step = Views.Create<DailyChallengeWeekStep>(nameof(DailyChallengeWeekStep), StepRewardParent);
            step.Initialize(_week, index, chests);
            // The float cast keeps the fraction that whole-number division would lose: 40 of 80
            // points lies at 0.5. The goal's own prize would lie at 1 and is drawn in to 0.98.
            step.Node.AnchorMin = step.Node.AnchorMax = new(Math.Min((float)reward.NeededPoint / _week.Goal, LastStepPlace), 0.5f);
            step.Node.AnchoredPosition = Vector2.Zero;
            _steps.Add(step);
        }
    }

    /// <summary>The points hop out of the row into the bar.</summary>
    public async Task Collect(Node from, int points)
    {
        // The target is fixed before the first wait, so all pieces of this call share one upper
        // limit. The 0 for a missing week is not used, as the next check returns.
        int target = _week?.Entity.Progress ?? 0;
        if (_week == null || target == _shownPoints)
            return;
        var start = from.WorldPosition;
        // A share of 0 gets no piece, so 2 points, split into 0, 0 and 2, send only one.
        var pieces = Split(points, PieceCount).Where(share => share > 0).ToList();
        List<Task> flights = [];
        foreach (int share in pieces)
        {
            flights.Add(Fly(start, share, target));
            await Async.Delay(PieceInterval, Life);
        }
        // Each flight ends only after its bar animation, so a caller that awaits Collect goes on
        // when the bar has come to rest.
        await Task.WhenAll(flights);
    }

    /// <summary>
    /// Takes the prize's number from 1, not its index: Tick(1) marks the first.
    /// </summary>
    public void Tick(int step) => _steps[step - 1].Tick();

    protected override void Update()
    {
        // There is no week before Initialize, nor on a day without one.
        if (_week == null)
            return;
        if (_week.IsAllRewardsClaimed)
            Countdown.ArrangeFinished();
        else
            Countdown.SetCountdownOnly2TimeScope(_week.RemainingTimeToEnd);
    }

    private async Task Fly(Vector2 start, int share, int target)
    {
        var piece = Views.Create<Picture>("DailyChallengePoint", Node.Parent!).Node;
        piece.WorldPosition = start;
        await AnimationLoop.Named("ChallengePointHop").StartLoopTargetPosition(piece, WeeklyImage.WorldPosition).Wait(Life);
        piece.Destroy();
        SoundRaiser.Raise(SoundController.Sounds.SeasonPassIconHit);
        _ = AnimationLoop.Named("Punch").StartAnim(WeeklyImage);
        // Added on landing, not at the start, so the number grows as the piece arrives. From 20
        // with a target of 26, shares of 1, 2 and 3 show 21, 23 and 26; a share that would go
        // beyond the target is cut off there.
        _shownPoints = Math.Min(target, _shownPoints + share);
        PointsText.Text = $"{_shownPoints}";
        await WeeklyProgressBar.SetFillAmountAsync(_shownPoints);
    }
}

/// <summary>A prize on the week's track, above the points that reach it.</summary>
public sealed class DailyChallengeWeekStep : Component
{
    public BaseRewardImage RewardImage = null!;
    public Label TargetPointText = null!;
    public Node TickImage = null!;

    public void Initialize(DailyChallengeWeekHandler week, int index, Dictionary<int, string> chests)
    {
        RewardImage.Show(week.Rewards[index].ReadAsOne(chests), tellsMore: true);
        TargetPointText.Text = $"{week.Rewards[index].NeededPoint}";
        // The entity's Step counts from 1 and points at the first unclaimed prize, so at Step 1 no
        // prize is ticked.
        ArrangeTickImage(index + 1 < week.Entity.Step);
    }

    public void Tick()
    {
        // The tick is switched on before its animation starts, and the amount goes away with the
        // same call.
        ArrangeTickImage(isClaimed: true);
        _ = AnimationLoop.Named("PopIn").StartAnim(TickImage);
        SoundRaiser.Raise(SoundController.Sounds.MetaTaskTick);
    }

    private void ArrangeTickImage(bool isClaimed)
    {
        TickImage.SetActive(isClaimed);
        RewardImage.AmountText.Node.SetActive(!isClaimed);
    }
}
