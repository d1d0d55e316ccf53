namespace RibbonRoom;

/// <summary>The bubble beside a small board: it shows the newest of the things that wait, and a tap throws it onto the board.</summary>
public sealed class MiniBoardRewardBubble
    : GameComponent,
        IEventReceiver<MiniBoardRewardEvents.WaitingRewardsChanged>,
        IEventReceiver<ItemRewardConvertEvents.UpdateRewardImages>
{
    /// <summary>All of it; gone while nothing waits.</summary>
    public Node BubbleNode = null!;
    public Picture RewardPicture = null!;
    public Label RewardCountText = null!;
    public AnimationLoop RewardAnimationLoop = null!;

    private BaseMiniBoardController _board = null!;
    private Tween? _pulseTween;

    /// <summary>What it shows; none while nothing waits.</summary>
    public Node? VisibleRewardNode => BubbleNode.Active ? RewardPicture.Node : null;

    private List<MiniBoardRewardEntity> WaitingRewards => _board.Handler.MiniBoardEntity.ActiveRewards;

    public void Initialize(BaseMiniBoardController board)
    {
        _board = board;
        foreach (var reward in WaitingRewards)
        {
            var kind = board.Handler.MiniBoardData.ReplaceMissingItem(reward.ToItemInfo());
            reward.SetID = kind.SetID;
            reward.Level = kind.Level;
        }
        board.HintManager.FindRewardBubble = () => VisibleRewardNode;
        UpdateUI();
    }

    /// <summary>What the next room brings is shown there.</summary>
    public void OnEvent(MiniBoardRewardEvents.WaitingRewardsChanged e)
    {
        if (e.EventID == _board.Handler.ID && !_board.AreMovesBlocked)
            UpdateUI();
    }

    public void OnEvent(ItemRewardConvertEvents.UpdateRewardImages e)
    {
        if (_board is { AreMovesBlocked: false })
            UpdateUI();
    }

    public void UpdateUI()
    {
        var top = WaitingRewards.LastOrDefault();
        var wasShown = BubbleNode.Active;
        BubbleNode.SetActive(top != null);
        _pulseTween?.Kill();
        if (top == null)
            return;
        RewardPicture.Sprite = FindRewardSprite(_board.Handler, top);
        RewardCountText.Text = $"{WaitingRewards.Count}";
        BubbleNode.SetScale(1);
        if (!wasShown)
            AnimationLoop.Named("PopIn").StartAnimation(BubbleNode);
        _pulseTween = RewardAnimationLoop.StartAnimation(RewardPicture.Node.Parent!);
    }

    /// <summary>A present is shown by what it holds.</summary>
    public static Sprite? FindRewardSprite(MiniBoardHandlerBase handler, MiniBoardRewardEntity reward)
    {
        var present = reward.GameMainReward;
        var contentsSprite = present == null ? null : MiniBoardItemControllerRewardIcon.FindRewardSprite(present);
        return contentsSprite ?? handler.MiniBoardData.GetBoardItemData(reward.ToItemInfo())?.Image;
    }

    public void OnClicked()
    {
        if (_board.AreMovesBlocked || WaitingRewards.Count == 0)
            return;
        var reward = WaitingRewards[^1];
        var data = _board.Handler.MiniBoardData.GetBoardItemData(reward.ToItemInfo());
        if (data?.IsSpawnableFromRewardArea() != true)
            return;
        if (_board.GetFreePositionsNear(default).Count == 0)
        {
            _board.WarningTextFactory.ShowBoardWarning(ItemController.WarningType.BOARD_FULL, RewardPicture.Node.WorldPosition);
            LogManager.Log("Mini Board is full");
            return;
        }

        // It leaves the bubble and stands on the board in one save.
        WaitingRewards.Remove(reward);
        UpdateUI();
        SoundEffects.Play(SoundController.Sounds.ItemMovedToBoard);
        _board.HintManager.OnTouched();
        _board.TrySpawnAtRandomPosition(reward.ToItemEntity(), RewardPicture.Node);
        _board.Handler.NotifyOfWaitingRewards();
    }
}
