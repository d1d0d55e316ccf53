namespace RibbonRoom;

/// <summary>Introduces the offer to trade in an outgrown chain, and later carries the trade out.</summary>
public partial class ArchivePopup : BasePopup
{
    private const float DimFadeSeconds = 0.2f;
    private const float IntroDelay = 0.4f;

    public AnimationLoop EjectFromPopupAnimationLoop = null!,
        ArchiveItemAnimationLoop = null!,
        DisappearLoop = null!;
    public Node TaskParent = null!,
        ArchiveTaskParent = null!,
        ArchiveDoneParent = null!;
    public Picture TaskItemImage = null!,
        TaskItemDoneImage = null!,
        GiftRewardImage = null!;
    public Group DisappearGroup = null!;
    public Button ContinueButton = null!;

    private BoardController _board = null!;
    private ItemLinkModel _itemLink = null!;
    private Node? _iconTransform;
    private ArchiveTaskScrollableIconModel? _model;
    private bool _continueClicked;

    public override bool FillsScreen => true;

    private static ItemChainManager Chains => MasterController.Instance.MasterFeatureHandler.ItemChainManager;

    public override string GetName() => _model != null ? "archive_popup_clicked" : "archive_popup_intro";

    public override void ClosePopupClick() => ContinueClicked();

    public override bool UseBackground() => true;

    public override bool DisableDismissWithBackgroundClick() => false;

    /// <summary>Without the strip's icon and its model the task is introduced; with them it is claimed.</summary>
    public static void Open(ItemLinkModel itemLink, Node? icon = null, ArchiveTaskScrollableIconModel? model = null) =>
        PopupManager.Open<ArchivePopup>(
            popup => popup.Initialize(itemLink, icon, model),
            byItself: true,
            parent: PopupParentType.HeightScaled
        );

    public void Initialize(ItemLinkModel itemLink, Node? iconTransform, ArchiveTaskScrollableIconModel? model)
    {
        var board = CurrentGame.ShownBoard!;
        if (model == null)
            SetArrivalDelay(IntroDelay);
        (_board, _itemLink, _iconTransform, _model) = (board, itemLink, iconTransform, model);
        var spawner = (model ?? new(board.BoardData, itemLink)).GetBoardItemData();
        TaskItemImage.Sprite = TaskItemDoneImage.Sprite = spawner.Image;
        ArchiveTaskParent.SetActive(model == null);
        TaskParent.SetActive(model == null);
        ArchiveDoneParent.SetActive(model != null);
        if (model != null && Chains.GetArchiveReward(itemLink.LinkID) is { } reward)
            GiftRewardImage.Sprite = reward.Picture;
        ContinueButton.Clicked += ContinueClicked;
    }

    public void ContinueClicked()
    {
        if (_continueClicked)
            return;
        _continueClicked = true;
        if (_model == null)
        {
            StartTask().Forget();
            return;
        }

        ProcessArchiveItems(_model);
        Close();
    }

    private async Task StartTask()
    {
        using var hold = ScreenInput.Hold();
        var icon = _board.BoardScrollableAreaController.AddTradeIcon(_itemLink);
        if (_board.BoardEntity.Inventory.ArchiveTaskItems?.Find(task => task.LinkId == _itemLink.LinkID) is { } saved)
            (saved.Activated, saved.EndTimeSeconds) = (true, Chains.GetArchiveTaskEndTime());
        EventBusRaiser.SaveBoard();

        await Async.EndOfFrame(Life);
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new(icon.Node));
        await Eject(icon.Node.WorldRect.Center).Wait(Life);
        TaskParent.Destroy();
        icon.SetVisibility(true);
        Close();
    }

    private Tween Eject(Vector2 target)
    {
        DisappearLoop.StartAnim(DisappearGroup.Node, DisappearGroup);
        Layer?.ActiveBackground?.FadeOut(DimFadeSeconds, DisappearLoop.GetDuration());

        // The picture draws back from the icon before it shoots there.
        var way = target - TaskParent.WorldPosition;
        var drawBack = EjectFromPopupAnimationLoop.GetAnimationItem<DoAnchorPosOffset>("doAnchor")!;
        var authored = drawBack.Offset;
        drawBack.Offset = way.Length() > 1e-5f ? Vector2.Normalize(way) * -authored.Length() : Vector2.Zero;
        var flight = EjectFromPopupAnimationLoop.StartAnim(TaskParent, target);
        return flight.OnKill(() => drawBack.Offset = authored);
    }
}
