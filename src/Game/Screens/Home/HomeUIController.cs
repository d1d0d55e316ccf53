namespace RibbonRoom;

/// <summary>The home screen: the character in her room, the top bar, the feature icons and the two big buttons.</summary>
public partial class HomeUIController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<MetaEvent.ArrangeCoinSortingLayer>
{
    private const float SquashSeconds = 0.04f;

    public Node? OptionGroupPanel;
    public Node? MetaOptionPanel;
    public Node MainScreenCharacterArea = null!;
    public HomeUIBottomViewController HomeUIBottomViewController = null!;
    public MetaCollectableController MetaCollectableController = null!;
    public Button ItemCollectionButton = null!;

    private BoardEntity? _boardEntity;
    private MetaData _metaData = null!;
    private Tween? _playButtonTween;
    private bool _isCoinLifted;

    public Node PlayButtonHolder => PlayButtonView.PlayButtonHolder;
    public Node PlayButtonRectTransform => PlayButtonView.PlayButtonRectTransform;
    public Node ShopButtonRectTransform => MetaCollectableController.GetShopButtonRectTransform();
    public MetaTaskButtonController TaskButton => HomeUIBottomViewController.MetaTaskButtonController;

    private PlayButtonView PlayButtonView => HomeUIBottomViewController.PlayButtonView;
    private UserEntity User => _boardEntity!.User;
    private MetaEntity MetaEntity => _boardEntity!.Meta;

    protected override void OnCreate()
    {
        base.OnCreate();
        _allHomeIcons.AddRange(HomeIconGridController.Node.GetAllInChildren<BaseHomeIcon>());
        _featureIcons = [ColumnIcons(FeatureIconPosition.HomeLeft), ColumnIcons(FeatureIconPosition.HomeRight)];
        ItemCollectionButton.Clicked += () => PopupManager.Open<ItemCollectionPopup>(popup => popup.Initialize());
        EditIcon?.Get<Button>()?.Clicked += EditIconClick;
        RememberRestingPlaces();
    }

    protected override void UpdateTick()
    {
        if (_boardEntity != null)
            WatchFeatureIcons();
    }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        (_boardEntity, _metaData) = (e.BoardEntity, e.MetaData);
        MasterController.Instance.Flights.AnimationEndTargets.PlayButton = PlayButtonRectTransform;
        ArrangeNoAdsButton(User.SeenFirstAd);
        UpdateUI();
        UpdateMetaButtonVisibilityStatues();
        StartCharacter().Forget();
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        UpdateUI();
        UpdateMetaButtonVisibilityStatues();
    }

    /// <summary>Something has landed on it.</summary>
    public void SquashPlayButton()
    {
        if (_playButtonTween is { IsRunning: true })
            return;
        var button = PlayButtonRectTransform;
        _playButtonTween = Tween
            .Sequence(button)
            .Append(button.ScaleTo(new Vector2(1.05f, 0.95f), SquashSeconds).With(Ease.InBack))
            .Append(button.ScaleTo(1, SquashSeconds).With(Ease.OutBack));
    }

    public void OnEvent(MetaEvent.ArrangeCoinSortingLayer e)
    {
        _isCoinLifted = e.IsEnabled;
        MetaCollectableController.CoinButton.Enabled = !e.IsEnabled;
        if (e.IsEnabled)
            PlaceCoinCounter();
        else
            Tween.After(PopupCloseAnimation.Seconds, PlaceCoinCounter, Node);
    }

    private void PlaceCoinCounter() =>
        SortingLayerManager.SetObjectSortingData(
            MetaCollectableController.CoinBackground,
            _isCoinLifted ? SortingLayer.TopLayer : SortingLayer.Meta,
            1
        );

    private void UpdateUI()
    {
        TaskButton.SetNewCharacterButtonParticle(MetaEntity.WaitingNewCharacter && HasMoreCharacters);
        PlayButtonView.SetButtonText(User.Level);
        if (XpBars.CurrentLevel(User) is { } level)
            PlayButtonView.ShowLevelType(level.LevelType);
    }
}
