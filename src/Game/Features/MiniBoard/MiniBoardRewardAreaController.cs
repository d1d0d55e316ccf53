namespace RibbonRoom;

/// <summary>The bubble beside a small board: it shows the newest of the things that wait, and a tap throws it onto the board.</summary>
public sealed class MiniBoardRewardAreaController
    : BaseSubscriber,
        IEventReceiver<BaseMiniBoardRewardEvent.UpdateRewardAreaCount>,
        IEventReceiver<ItemRewardConvertEvent.UpdateRewardImages>
{
    /// <summary>All of it; gone while nothing waits.</summary>
    public Node ParentTransform = null!;
    public Picture RewardSprite = null!;
    public Label RewardCountText = null!;
    public AnimationLoop RewardAnimationLoop = null!;

    private BaseMiniBoardController _board = null!;
    private Tween? _pulse;

    /// <summary>What it shows; none while nothing waits.</summary>
    public Node? Target => ParentTransform.Active ? RewardSprite.Node : null;

    private List<MiniBoardRewardEntity> Waiting => _board.Handler.MiniBoardEntity.ActiveRewards;

    public void Initialize(BaseMiniBoardController board)
    {
        _board = board;
        var data = board.Handler.MiniBoardData;
        foreach (var reward in Waiting)
            (reward.SetID, reward.Level) = (data.Mend(reward.Kind()).SetID, data.Mend(reward.Kind()).Level);
        board.HintManager.Bubble = () => Target;
        UpdateUI();
    }

    /// <summary>What the next room brings is shown there.</summary>
    public void OnEvent(BaseMiniBoardRewardEvent.UpdateRewardAreaCount e)
    {
        if (e.EventID == _board.Handler.ID && !_board.IsFrozen)
            UpdateUI();
    }

    public void OnEvent(ItemRewardConvertEvent.UpdateRewardImages e)
    {
        if (_board is { IsFrozen: false })
            UpdateUI();
    }

    public void UpdateUI()
    {
        var top = Waiting.LastOrDefault();
        var wasShown = ParentTransform.Active;
        ParentTransform.SetActive(top != null);
        _pulse?.Kill();
        if (top == null)
            return;
        RewardSprite.Sprite = GetTopMostRewardSprite(_board.Handler, top);
        RewardCountText.Text = $"{Waiting.Count}";
        ParentTransform.SetScale(1);
        if (!wasShown)
            AnimationLoop.Named("PopIn").StartAnim(ParentTransform);
        _pulse = RewardAnimationLoop.StartAnim(RewardSprite.Node.Parent!);
    }

    /// <summary>A present is shown by what it holds.</summary>
    public static Sprite? GetTopMostRewardSprite(MiniBoardHandlerBase handler, MiniBoardRewardEntity reward) =>
        reward.GameMainReward is { } present && MiniBoardItemControllerRewardIcon.FaceOf(present) is { } face
            ? face
            : handler.MiniBoardData.GetBoardItemData(reward.Kind())?.Image;

    public void OnClicked()
    {
        if (_board.IsFrozen || Waiting is not [.., var top])
            return;
        if (_board.Handler.MiniBoardData.GetBoardItemData(top.Kind())?.IsSpawnableFromRewardArea() != true)
            return;
        if (_board.FreeNear(default).Count == 0)
        {
            _board.WarningTextFactory.ThrowWarningBoard(ItemController.WarningType.BOARD_FULL, RewardSprite.Node.WorldPosition);
            LogManager.Log("Mini Board is full");
            return;
        }

        // It leaves the bubble and stands on the board in one save.
        Waiting.Remove(top);
        UpdateUI();
        SoundRaiser.Raise(SoundController.Sounds.ItemMovedToBoard);
        _board.HintManager.OnTouched();
        _board.SpawnAtRandomPosition(top.ToItem(), RewardSprite.Node);
        _board.Handler.TellOfRewards();
    }
}
