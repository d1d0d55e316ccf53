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
        var data = board.Handler.MiniBoardData;
        foreach (var reward in WaitingRewards)
            (reward.SetID, reward.Level) = (
                data.ReplaceMissingItem(reward.ToItemInfo()).SetID,
                data.ReplaceMissingItem(reward.ToItemInfo()).Level
            );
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
    public static Sprite? FindRewardSprite(MiniBoardHandlerBase handler, MiniBoardRewardEntity reward) =>
        reward.GameMainReward is { } present && MiniBoardItemControllerRewardIcon.FindRewardSprite(present) is { } face
            ? face
            : handler.MiniBoardData.GetBoardItemData(reward.ToItemInfo())?.Image;

    public void OnClicked()
    {
        if (_board.AreMovesBlocked || WaitingRewards is not [.., var top])
            return;
        if (_board.Handler.MiniBoardData.GetBoardItemData(top.ToItemInfo())?.IsSpawnableFromRewardArea() != true)
            return;
        if (_board.GetFreePositionsNear(default).Count == 0)
        {
            _board.WarningTextFactory.ShowBoardWarning(ItemController.WarningType.BOARD_FULL, RewardPicture.Node.WorldPosition);
            LogManager.Log("Mini Board is full");
            return;
        }

        // It leaves the bubble and stands on the board in one save.
        WaitingRewards.Remove(top);
        UpdateUI();
        SoundEffects.Play(SoundController.Sounds.ItemMovedToBoard);
        _board.HintManager.OnTouched();
        _board.TrySpawnAtRandomPosition(top.ToItemEntity(), RewardPicture.Node);
        _board.Handler.NotifyOfWaitingRewards();
    }
}
