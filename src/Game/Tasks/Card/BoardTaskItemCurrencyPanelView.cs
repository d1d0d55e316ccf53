/*
 * Fills a column of reward rows for an ordinary task, or shows one picture with an info button for
 * a story chapter. Both ways start with Begin, which hides the old rows and sets
 * ActiveElementCount to 0. AddRow then takes rows from the front of _rows, and the final count
 * decides background, row height, spacing and scale, so those steps come after the last row is
 * added. TaskRewardRow draws one reward and adapts its picture and text to the height it is given.
 */
namespace RibbonRoom;

/// <summary>The column beside a customer that shows what the task pays, a pill for each reward.</summary>
public class BoardTaskItemCurrencyPanelView : Component
{
    /// <summary>
    /// Up to three rows keep full scale, four shrink to 0.9 and more shrink further. Above five,
    /// the rows themselves also lose height.
    /// </summary>
    private const int RowsAtFullSize = 3,
        MostFullRows = 5;
    /// <summary>
    /// At the normal pitch, rows of 60 have 14 between them.
    /// </summary>
    private const float RowPitch = 74,
        RowHeight = 60,
        DenseGap = 3;

    public Node TaskRewardsVerticalLayout = null!;
    public Picture SpecialTaskImage = null!;

    /// <summary>Only an event's dress has one, in place of the pills of the rows.</summary>
    public Picture RewardBackground = null!;
    public Button SpecialTaskInfoButton = null!;

    private readonly List<TaskRewardRow> _rows = [];
    /// <summary>
    /// Null for an ordinary task. Begin hides the info button then, which is why its click handler
    /// can count on a chapter.
    /// </summary>
    private SpecialTaskData? _chapter;

    /// <summary>
    /// The first this many entries of _rows are in use and the rest are hidden.
    /// </summary>
    public int ActiveElementCount { get; private set; }

    public void ShowRewards(BoardTaskItem task, BoardData boardData)
    {
        Begin(null);
        if (boardData.EventData is { } eventData)
        {
            AddRow(eventData.EventPoint, task.XP);
            // Matches a list with at least one entry and shows the first; an empty or null list
            // adds no row.
            if (task.ItemRewards is [var item, ..])
                AddItemRow(boardData.GetBoardItemData(item.ItemSet, item.ItemLevel, skipWarning: false)?.Image, item.Amount);
        }
        else
        {
            AddRow(Sprite.Get("gem"), task.GemReward);
            AddRow(Sprite.Get("coin"), task.CoinReward);
            if (CurrentGame.Balance.BalanceLevelRewardConfig?.XPShowConfig is { ShowBoardTask: true })
                AddRow(Sprite.Get("experience-star"), task.XP);
            if (SceneController.Instance?.GetSeasonPassBadgeStatus(boardData, task) == true)
                AddRow(CurrentGame.Season?.Coin, task.GetSeasonPoint());
            AddEventRows(task);
        }
        if (task.ExtraItems is [var extra, ..])
            AddItemRow(extra.ToItemInfo().GetItemInfoSprite(), extra.Quantity);
        // Needs the final count and the rows just created, so it cannot move above the last
        // AddItemRow.
        ShowBackground(boardData.BoardConfigurableUIData);
        ArrangeRows();
        TaskRewardsVerticalLayout.SetScale(
            ActiveElementCount switch
            {
                <= RowsAtFullSize => 1,
                RowsAtFullSize + 1 => 0.9f,
                _ => task.BoardTaskType == BoardTaskType.TimeLimited ? 0.8f : 0.75f,
            }
        );
    }

    public void ShowChapterReward(SpecialTaskData chapter)
    {
        Begin(chapter);
        SpecialTaskImage.Sprite = Sprite.Get(chapter.UI.RewardImage);
    }

    public void SetActiveness(bool enable, bool popIn = false)
    {
        // Stops a pop-in or pop-away still running, which would otherwise go on changing the scale
        // set below.
        Node.KillTweens();
        if (!enable)
        {
            if (Node.Active)
                AnimationLoop.PopAway(Node);
            return;
        }
        Node.SetActive(true);
        // Set in both cases, because an earlier animation may have left another scale behind: 0 to
        // grow from, or 1 to stand at once.
        Node.SetScale(popIn ? 0 : 1);
        if (popIn)
            AnimationLoop.Named("TaskRewardsIn").StartAnim(Node);
    }

    protected override void OnCreate() =>
        SpecialTaskInfoButton.Clicked += () => SpecialTaskPopup.Open(_chapter!, SpecialTaskPopupStep.RewardInfo);

    private void Begin(SpecialTaskData? chapter)
    {
        _chapter = chapter;
        SpecialTaskInfoButton.Node.SetActive(chapter != null);
        _rows.ForEach(row => row.Node.SetActive(false));
        ActiveElementCount = 0;
    }

    private void ShowBackground(BoardConfigurableUIData? skin)
    {
        // A missing skin gives no picture, and the rows then show their own pills. With a picture
        // the pills are hidden, and the background is 74 high per row, so 148 for two.
        var picture = ActiveElementCount == 1 ? skin?.TaskAreaSingleBackground : skin?.TaskAreaMultipleBackground;
        RewardBackground.Sprite = picture;
        RewardBackground.Node.Size = RewardBackground.Node.Size with { Y = ActiveElementCount * RowPitch };
        _rows.ForEach(row => row.Pill.SetActive(picture == null));
    }

    // Five rows end below what hangs from the counters, and their numbers can still be read. More of them share that height.
    private void ArrangeRows()
    {
        bool isDense = ActiveElementCount > RowsAtFullSize + 1,
            isCrowded = ActiveElementCount > MostFullRows;
        // The height of five dense rows: 5 * 63 - 3 = 312. Six rows share it at 52 each with no
        // gap, while five keep 60 with gaps of 3.
        float room = MostFullRows * (RowHeight + DenseGap) - DenseGap;
        foreach (var row in _rows.Take(ActiveElementCount))
            row.Arrange(isCrowded ? room / ActiveElementCount : RowHeight, isDense);
        TaskRewardsVerticalLayout.Get<Layout>()!.Spacing = new(
            0,
            isCrowded ? 0
                : isDense ? DenseGap
                : RowPitch - RowHeight
        );
    }

    private void AddEventRows(BoardTaskItem task)
    {
        foreach (var handler in TaskServices.Handlers<IEventPointsOnBoardTaskHandler>().Where(each => each.IsCurrencyShowOnBoardTask()))
        {
            // What a task carries is paid, even if a new one would get nothing on this day.
            int points = 0;
            // A task without extra info skips the call and leaves points at 0, so it goes on to
            // the warning test. Stored points are shown while the event is active or its handler
            // still adds points to this task; otherwise they get no row and no warning.
            if (task.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(handler.ID, out points) == true && points > 0)
            {
                if (handler.EventState == EventState.Active || handler.IsAddEventPointsToActiveTasks(task))
                    AddRow(handler.GetBoardTaskEventSprite(), points);
            }
            else if (handler.IsAddEventPointsToActiveTasks(task))
            {
                LogManager.LogWarning(
                    task.FeatureExtraTaskInfo == null
                        ? "WARNING: Task should have feature info object"
                        : "WARNING: Task should have event point"
                );
            }
        }
    }

    // A single item speaks for itself.
    private void AddItemRow(Sprite? picture, int amount) => AddRow(picture, amount, showsAmount: amount > 1);

    private void AddRow(Sprite? picture, int amount, bool showsAmount = true)
    {
        // Returns before a slot is taken, so callers may pass rewards of 0 and leave no gap in the
        // column.
        if (amount <= 0)
            return;
        // A row is created when all existing ones are in use; otherwise a hidden one is shown
        // again and filled anew.
        if (ActiveElementCount == _rows.Count)
            _rows.Add(Views.Create<TaskRewardRow>("TaskRewardRow", TaskRewardsVerticalLayout));
        var row = _rows[ActiveElementCount++];
        row.Node.SetActive(true);
        row.Show(picture, showsAmount ? $"+{amount}" : "");
    }
}

/// <summary>One reward of a task: a picture and an amount on a pill.</summary>
public class TaskRewardRow : Component
{
    public Node Pill = null!;
    public Picture Icon = null!;
    public Label Amount = null!;

    /// <summary>Where the picture stands when no amount is beside it.</summary>
    public float LoneIconX;

    /// <summary>How much larger the amount is, and how much wider its place, when the rows are made small.</summary>
    public float DenseFontSize = 48,
        DenseRoom = 16;

    /// <summary>
    /// The row's measures as laid out, taken once in OnCreate. Show and Arrange work from these and
    /// not from the present sizes, so a row can be made small and large again without drifting.
    /// </summary>
    private float _iconX,
        _iconShare,
        _fontSize;
    private Vector2 _size;

    public void Show(Sprite? picture, string amount)
    {
        (Icon.Sprite, Amount.Text) = (picture, amount);
        // An empty text is the sign that the picture stands alone; AddItemRow causes it for an
        // amount of 1.
        Icon.Node.AnchoredPosition = Icon.Node.AnchoredPosition with { X = amount == "" ? LoneIconX : _iconX };
    }

    public void Arrange(float height, bool isDense)
    {
        Node.Size = Node.Size with { Y = height };
        Icon.Node.Size = new(height * _iconShare);
        (Amount.FontSize, Amount.Node.SizeDelta) = isDense
            ? (Math.Min(DenseFontSize, height * 0.92f), _size + new Vector2(DenseRoom, 0))
            : (_fontSize, _size);
    }

    protected override void OnCreate()
    {
        (_iconX, _iconShare) = (Icon.Node.AnchoredPosition.X, Icon.Node.Size.Y / Node.Size.Y);
        (_fontSize, _size) = (Amount.FontSize, Amount.Node.SizeDelta);
    }
}
