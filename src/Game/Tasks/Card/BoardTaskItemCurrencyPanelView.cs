namespace VevazAzovaz.Tasks;

/// <summary>The column beside a customer that shows what the task pays, a pill for each reward.</summary>
public class BoardTaskItemCurrencyPanelView : Component
{
    private const int RowsAtFullSize = 3;
    private const float RowPitch = 74,
        RowHeight = 60,
        DenseGap = 3;

    public Node TaskRewardsVerticalLayout = null!;
    public Picture SpecialTaskImage = null!;

    /// <summary>Only an event's dress has one, in place of the pills of the rows.</summary>
    public Picture RewardBackground = null!;
    public Button SpecialTaskInfoButton = null!;

    private readonly List<TaskRewardRow> _rows = [];
    private SpecialTaskData? _chapter;

    public int ActiveElementCount { get; private set; }

    public void ShowRewards(BoardTaskItem task, BoardData boardData)
    {
        Begin(null);
        if (boardData.EventData is { } eventData)
        {
            AddRow(eventData.EventPoint, task.XP);
            if (task.ItemRewards is [var item, ..])
                AddItemRow(boardData.GetBoardItemData(item.ItemSet, item.ItemLevel, false)?.Image, item.Amount);
        }
        else
        {
            AddRow(Sprite.Get("gem"), task.GemReward);
            AddRow(Sprite.Get("coin"), task.CoinReward);
            if (VeskModelBalanceConfig.GetBalanceConfig().BalanceLevelRewardConfig?.XPShowConfig is { ShowBoardTask: true })
                AddRow(Sprite.Get("experience-star"), task.XP);
            if (SceneController.Instance?.GetSeasonPassBadgeStatus(boardData, task) == true)
                AddRow(MasterController.Instance.ActiveSeason.GetCoin(), task.GetSeasonPoint());
            AddEventRows(task);
        }
        if (task.ExtraItems is [var extra, ..])
            AddItemRow(extra.GetRewardImageInfoForSingle().SpriteAsset, extra.Quantity);
        ShowBackground(boardData.BoardConfigurableUIData);
        // Five rows end below what hangs from the counters, and their numbers can still be read.
        _rows.ForEach(row => row.SetDense(ActiveElementCount > RowsAtFullSize + 1));
        TaskRewardsVerticalLayout.Get<Layout>()!.Spacing = new(
            0,
            ActiveElementCount > RowsAtFullSize + 1 ? DenseGap : RowPitch - RowHeight
        );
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
        Node.KillTweens();
        Node.SetActive(enable);
        Node.SetScale(popIn ? 0 : 1);
        if (popIn)
            AnimationLoop.Named("TaskRewardsIn").StartAnim(Node);
    }

    public Vector2 GetCoinImagePosition() => (_rows.FirstOrDefault()?.Icon.Node ?? Node).WorldPosition;

    protected override void OnCreate() =>
        SpecialTaskInfoButton.Clicked += () => PopupManager.ShowSpecialTaskPopup(_chapter!, SpecialTaskPopupState.RewardInfo);

    private void Begin(SpecialTaskData? chapter)
    {
        _chapter = chapter;
        SpecialTaskInfoButton.Node.SetActive(chapter != null);
        _rows.ForEach(row => row.Node.SetActive(false));
        ActiveElementCount = 0;
    }

    private void ShowBackground(BoardConfigurableUIData? skin)
    {
        var picture = ActiveElementCount == 1 ? skin?.TaskAreaSingleBackground : skin?.TaskAreaMultipleBackground;
        RewardBackground.Sprite = picture;
        RewardBackground.Node.Size = RewardBackground.Node.Size with { Y = ActiveElementCount * RowPitch };
        _rows.ForEach(row => row.Pill.SetActive(picture == null));
    }

    private void AddEventRows(BoardTaskItem task)
    {
        foreach (var handler in TaskServices.Handlers<IEventPointsOnBoardTaskHandler>())
        {
            if (!handler.IsCurrencyShowOnBoardTask() || !handler.IsAddEventPointsToActiveTasks(task))
                continue;
            if (task.FeatureExtraTaskInfo is not { } info)
                LogManager.LogWarning("WARNING: Task should have feature info object");
            else if (info.TryGetTaskInfoItemPoint(handler.ID, out int points) && points > 0)
                AddRow(handler.GetBoardTaskEventSprite(), points, sign: "");
            else
                LogManager.LogWarning("WARNING: Task should have event point");
        }
    }

    // A single item speaks for itself.
    private void AddItemRow(Sprite? picture, int amount) => AddRow(picture, amount, showsAmount: amount > 1);

    private void AddRow(Sprite? picture, int amount, string sign = "+", bool showsAmount = true)
    {
        if (amount <= 0)
            return;
        if (ActiveElementCount == _rows.Count)
            _rows.Add(Views.Create<TaskRewardRow>("TaskRewardRow", TaskRewardsVerticalLayout));
        var row = _rows[ActiveElementCount++];
        row.Node.SetActive(true);
        row.Show(picture, showsAmount ? sign + amount : "");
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
        DenseRoom = 24;

    private float _iconX,
        _fontSize;
    private Vector2 _size;

    public void SetDense(bool isDense) =>
        (Amount.FontSize, Amount.Node.SizeDelta) = isDense ? (DenseFontSize, _size + new Vector2(DenseRoom, 0)) : (_fontSize, _size);

    public void Show(Sprite? picture, string amount)
    {
        (Icon.Sprite, Amount.Text) = (picture, amount);
        Icon.Node.AnchoredPosition = Icon.Node.AnchoredPosition with { X = amount == "" ? LoneIconX : _iconX };
    }

    protected override void OnCreate() => (_iconX, _fontSize, _size) = (Icon.Node.AnchoredPosition.X, Amount.FontSize, Amount.Node.SizeDelta);
}
