/*
 * Fills the reward area of a task card, either with one row per reward or with the single picture
 * of a special task. ShowRewards hides the old rows, adds those for the event or main board, and
 * then sets background, row layout and scale from the final row count. Rows are created on demand
 * and reused, and ShownRowCount marks how many at the front of the list are in use. Each
 * TaskRewardRow remembers its initial measurements, from which it works out its size at other
 * heights.
 */
namespace RibbonRoom;

public class TaskCardRewardsPanel : Component
{
    /// <summary>
    /// The stages of fitting more rows: up to three need no change, a fourth shrinks the whole
    /// panel, a fifth also narrows the gaps, and from the sixth on the rows themselves get lower.
    /// </summary>
    private const int MaxRewardRowsAtFullScale = 3,
        MaxRewardRowsWithFullGap = 4,
        MaxRewardRowsAtFullRowHeight = 5;
    /// <summary>
    /// The normal gap is the difference of the first two values, 74 - 60 = 14.
    /// </summary>
    private const float RowHeightWithGap = 74,
        RowHeight = 60,
        GapBetweenDenseRows = 3;

    public Node RowsParent = null!;
    public Picture SpecialTaskRewardImage = null!;

    /// <summary>One background for all rows. It is only used in the themes of events.</summary>
    public Picture RewardBackground = null!;
    public Button SpecialTaskInfoButton = null!;

    private readonly List<TaskRewardRow> _rows = [];
    /// <summary>
    /// Null while ordinary rewards are shown. The info button is active only when this is set, so
    /// its click handler can rely on it.
    /// </summary>
    private SpecialTaskData? _specialTask;

    public int ShownRowCount { get; private set; }

    public void ShowRewards(CustomerTask task, BoardData boardData)
    {
        // Must come before any row is added, because adding continues from ShownRowCount.
        ResetRows(specialTask: null);
        if (boardData.EventData is { } eventData)
            AddEventBoardRewardRows(task, boardData, eventData.EventPoint);
        else
            AddMainBoardRewardRows(task, boardData);
        if (task.ExtraItems is [var extra, ..])
            AddItemRewardRow(extra.ToItemInfo().GetSprite(), extra.Quantity);
        // Background, layout and scale depend on the final row count, so they follow the last
        // added row.
        ShowBackground(boardData.BoardConfigurableUIData);
        LayOutRewardRows();
        // This scale comes on top of the row heights. Four rows give 0.9, and five or more give
        // 0.8 on a time-limited task and 0.75 on others.
        RowsParent.SetScale(
            ShownRowCount switch
            {
                <= MaxRewardRowsAtFullScale => 1,
                MaxRewardRowsAtFullScale + 1 => 0.9f,
                _ => task.BoardTaskType == BoardTaskType.TimeLimited ? 0.8f : 0.75f,
            }
        );
    }

    private void AddEventBoardRewardRows(CustomerTask task, BoardData boardData, Sprite? eventPointSprite)
    {
        // On event boards the task's XP is shown as event points, with the event's own picture. Of
        // the item rewards, only the first gets a row.
        AddRewardRow(eventPointSprite, task.XP);
        if (task.ItemRewards is [var item, ..])
            AddItemRewardRow(boardData.GetItemInCurrentChainVersion(item.ItemSet, item.ItemLevel, skipWarning: false)?.Image, item.Amount);
    }

    private void AddMainBoardRewardRows(CustomerTask task, BoardData boardData)
    {
        AddRewardRow(Sprite.Get("gem"), task.GemReward);
        AddRewardRow(Sprite.Get("coin"), task.CoinReward);
        if (CurrentGame.Balance.LevelRewardsConfig?.XPShowConfig is { ShowBoardTask: true })
            AddRewardRow(Sprite.Get("experience-star"), task.XP);
        // Features that return null for this task are dropped by OfType. The rest follow the fixed
        // rewards, sorted by their Order.
        var pointsOfFeatures = FeaturesUsedByTasks
            .GetFeatureHandlers<IFeatureWithTaskRewardFlight>()
            .Select(feature => feature.FindPointsOnCard(task, boardData))
            .OfType<TaskPointsOnCard>();
        foreach (var points in pointsOfFeatures.OrderBy(points => points.Order))
            AddRewardRow(points.Sprite, points.Points);
    }

    public void ShowSpecialTaskReward(SpecialTaskData specialTask)
    {
        ResetRows(specialTask);
        SpecialTaskRewardImage.Sprite = Sprite.Get(specialTask.UI.RewardImage);
    }

    public void SetPanelVisible(bool isVisible, bool popIn = false)
    {
        // Stops a running show or hide animation first, so that it cannot go on changing the node
        // after the new state is set.
        Node.KillTweens();
        if (!isVisible)
        {
            if (Node.Active)
                AnimationPreset.HideWithPop(Node);
            return;
        }
        Node.SetActive(true);
        // Sets the scale in both cases, since a stopped animation may have left it somewhere in
        // between. Popping in starts from 0.
        Node.SetScale(popIn ? 0 : 1);
        if (popIn)
            AnimationPreset.GetByName("TaskRewardsIn").StartAnimation(Node);
    }

    protected override void OnCreate() =>
        SpecialTaskInfoButton.Clicked += () => SpecialTaskPopup.Open(_specialTask!, SpecialTaskPopupPage.RewardInfo);

    private void ResetRows(SpecialTaskData? specialTask)
    {
        _specialTask = specialTask;
        SpecialTaskInfoButton.Node.SetActive(specialTask != null);
        _rows.ForEach(row => row.Node.SetActive(false));
        ShownRowCount = 0;
    }

    private void ShowBackground(BoardConfigurableUIData? skin)
    {
        var picture = ShownRowCount == 1 ? skin?.TaskAreaSingleBackground : skin?.TaskAreaMultipleBackground;
        RewardBackground.Sprite = picture;
        // Covers 74 units per row, so three rows give a height of 222.
        RewardBackground.Node.Size = RewardBackground.Node.Size with { Y = ShownRowCount * RowHeightWithGap };
        // Rows have their own background only if the skin offers no common picture. This includes
        // hidden rows, which may be reused later.
        _rows.ForEach(row => row.BackgroundPill.SetActive(picture == null));
    }

    // Up to five rows fit below the currency counters at full height. If there are more, the height of each row is reduced.
    private void LayOutRewardRows()
    {
        // 5 * (60 + 3) - 3 = 312, the height of five full rows with four narrow gaps. Six rows
        // share it without gaps at 312 / 6 = 52 each.
        float maxTotalHeight = MaxRewardRowsAtFullRowHeight * (RowHeight + GapBetweenDenseRows) - GapBetweenDenseRows;
        var (rowHeight, gap, isDense) = ShownRowCount switch
        {
            <= MaxRewardRowsWithFullGap => (RowHeight, RowHeightWithGap - RowHeight, false),
            <= MaxRewardRowsAtFullRowHeight => (RowHeight, GapBetweenDenseRows, true),
            _ => (maxTotalHeight / ShownRowCount, 0, true),
        };
        foreach (var row in _rows.Take(ShownRowCount))
            row.SetHeight(rowHeight, isDense);
        RowsParent.GetComponent<Layout>()!.Spacing = new(0, gap);
    }

    // A single item is shown without its amount.
    private void AddItemRewardRow(Sprite? sprite, int amount) => AddRewardRow(sprite, amount, showsAmount: amount > 1);

    private void AddRewardRow(Sprite? sprite, int amount, bool showsAmount = true)
    {
        // Rewards of zero or less get no row, so callers can pass amounts unchecked.
        if (amount <= 0)
            return;
        // ShownRowCount is also the index of the next free row. A new one is created only when all
        // existing rows are in use.
        if (ShownRowCount == _rows.Count)
            _rows.Add(ViewFactory.Create<TaskRewardRow>("TaskRewardRow", RowsParent));
        var row = _rows[ShownRowCount];
        ShownRowCount++;
        row.Node.SetActive(true);
        row.SetReward(sprite, showsAmount ? $"+{NumberFormatter.Format(amount)}" : "");
    }
}

/// <summary>One reward of a task, with a picture and an amount.</summary>
public class TaskRewardRow : Component
{
    private const float FontSizePerRowHeight = 0.92f;

    public Node BackgroundPill = null!;
    public Picture Icon = null!;
    public Label AmountText = null!;

    /// <summary>The horizontal position of the picture if no amount is shown.</summary>
    public float IconXWithoutAmount;

    /// <summary>
    /// For low rows, which are used if a task has many rewards: the largest font size of the amount, and the additional width of its text.
    /// </summary>
    public float MaxFontSizeInDenseRow = 48,
        ExtraTextWidthInDenseRow = 16;

    /// <summary>
    /// Measured once in OnCreate. SetReward and SetHeight work from these values and not from the
    /// current ones, so repeated changes do not add up when a row is reused.
    /// </summary>
    private float _defaultIconX,
        _iconToRowHeightRatio,
        _defaultFontSize;
    private Vector2 _defaultAmountTextSize;

    public void SetReward(Sprite? sprite, string amount)
    {
        Icon.Sprite = sprite;
        AmountText.Text = amount;
        // An empty amount moves the picture to its position without text. Otherwise the position
        // is restored, because the row may have shown a single item before.
        Icon.Node.AnchoredPosition = Icon.Node.AnchoredPosition with { X = amount == "" ? IconXWithoutAmount : _defaultIconX };
    }

    public void SetHeight(float height, bool isDense)
    {
        Node.Size = Node.Size with { Y = height };
        Icon.Node.Size = new(height * _iconToRowHeightRatio);
        // At height 60 the result is 55.2, which the default maximum cuts to 48. At height 52 it
        // is 47.84, so the row height decides.
        AmountText.FontSize = isDense ? Math.Min(MaxFontSizeInDenseRow, height * FontSizePerRowHeight) : _defaultFontSize;
        float extraTextWidth = isDense ? ExtraTextWidthInDenseRow : 0;
        AmountText.Node.SizeRelativeToAnchors = _defaultAmountTextSize + new Vector2(extraTextWidth, 0);
    }

    protected override void OnCreate()
    {
        _defaultIconX = Icon.Node.AnchoredPosition.X;
        _iconToRowHeightRatio = Icon.Node.Size.Y / Node.Size.Y;
        _defaultFontSize = AmountText.FontSize;
        _defaultAmountTextSize = AmountText.Node.SizeRelativeToAnchors;
    }
}
