namespace RibbonRoom;

/// <summary>The reward bubble beside a mini board. It shows the newest waiting item, and a tap throws that item onto the board.</summary>
public sealed class MiniBoardRewardBubble
    : GameComponent,
        IEventReceiver<MiniBoardRewardEvents.RewardBubbleItemsChanged>,
        IEventReceiver<ItemRewardConversionEvents.UpdateRewardImages>
{
    /// <summary>The whole bubble, hidden while no item waits.</summary>
    public Node BubbleNode = null!;
    public Picture RewardPicture = null!;
    public Label RewardCountText = null!;
    public AnimationPreset RewardAnimation = null!;

    private MiniBoardProgressionController _board = null!;
    private Tween? _pulseTween;

    /// <summary>The picture of the newest item in the bubble, or null while the bubble is empty.</summary>
    public Node? VisibleRewardNode => BubbleNode.Active ? RewardPicture.Node : null;

    private List<MiniBoardRewardEntity> RewardsInBubble => _board.Handler.SavedProgress.ActiveRewards;

    public void Initialize(MiniBoardProgressionController board)
    {
        _board = board;
        foreach (var reward in RewardsInBubble)
        {
            var kind = board.Handler.MiniBoardData.GetItemOrReplacementIfMissing(reward.ToItemInfo());
            reward.SetID = kind.SetID;
            reward.Level = kind.Level;
        }
        board.HintManager.FindRewardBubble = () => VisibleRewardNode;
        ShowRewards(RewardsInBubble);
    }

    /// <summary>Does nothing while the player changes rooms, because the new items are shown in the next room.</summary>
    public void OnEvent(MiniBoardRewardEvents.RewardBubbleItemsChanged e)
    {
        if (e.EventID == _board.Handler.ID && !_board.AreItemMovesBlocked)
            ShowRewards(RewardsInBubble);
    }

    public void OnEvent(ItemRewardConversionEvents.UpdateRewardImages e)
    {
        if (_board is { AreItemMovesBlocked: false })
            ShowRewards(RewardsInBubble);
    }

    private void ShowRewards(List<MiniBoardRewardEntity> rewards)
    {
        var newestReward = rewards.LastOrDefault();
        var wasShown = BubbleNode.Active;
        BubbleNode.SetActive(newestReward != null);
        _pulseTween?.Kill();
        if (newestReward == null)
            return;
        RewardPicture.Sprite = FindRewardSprite(_board.Handler, newestReward);
        RewardCountText.Text = $"{rewards.Count}";
        BubbleNode.SetScale(1);
        if (!wasShown)
            AnimationPreset.GetByName("PopIn").StartAnimation(BubbleNode);
        _pulseTween = RewardAnimation.StartAnimation(RewardPicture.Node.Parent!);
    }

    /// <summary>Returns the sprite of an item; for a present, that of its contents.</summary>
    public static Sprite? FindRewardSprite(MiniBoardProgressionHandler handler, MiniBoardRewardEntity reward)
    {
        var present = reward.GameMainReward;
        var contentsSprite = present == null ? null : MiniBoardPresentContentsView.FindContentsSprite(present);
        return contentsSprite ?? handler.MiniBoardData.GetItemData(reward.ToItemInfo())?.Image;
    }

    public void OnClicked()
    {
        if (_board.AreItemMovesBlocked || RewardsInBubble.Count == 0)
            return;
        var reward = RewardsInBubble[^1];
        var data = _board.Handler.MiniBoardData.GetItemData(reward.ToItemInfo());
        if (data?.CanMoveFromRewardsAreaToBoard() != true)
            return;
        if (_board.Grid.IsFull)
        {
            _board.WarningTextPresenter.ShowWarningOfType(BoardWarningType.BOARD_FULL, RewardPicture.Node.WorldPosition);
            LogManager.Log("Mini Board is full");
            return;
        }

        // The bubble is updated first, because the item may complete the room, and then the save contains the items for the next one.
        ShowRewards(RewardsInBubble[..^1]);
        SoundEffects.Play(SoundController.Sounds.ItemMovedToBoard);
        _board.HintManager.OnBoardTouched();
        _board.PlaceItemFromRewardBubble(reward, RewardPicture.Node);
        _board.Handler.NotifyRewardBubbleItemsChanged();
    }
}
