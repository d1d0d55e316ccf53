/*
 * Lets the player revisit recorded choices through two tabs that share one panel of task buttons.
 * Opening the screen or switching tabs ends in ArrangeOptionGroupPanel, which refills the panel,
 * and a click on an unlocked button leads to ChooseAgain, which opens the options of that task.
 * The running slide is kept in _slide, and _isEditBlocked turns clicks away until it has ended.
 * RememberRestingPlaces must run before the first slide, as it reads the places the slides return
 * to.
 */
namespace RibbonRoom;

// The edit mode: two tabs of finished tasks, whose options may be chosen again for free.
public sealed partial class CharacterStageController
{
    private const float SlideDistance = 1200;

    public Node EditSpecificPanels = null!;
    public Node OptionGroupPanel = null!;
    public Node BackIcon = null!;
    public Button ClothesButton = null!,
        MakeupButton = null!;
    public Sprite ActiveButtonSprite = null!,
        InactiveButtonSprite = null!;
    public float HideDuration = 0.4f;

    private readonly List<CharacterOptionGroupItem> _activeMetaOptionGroupItems = [];
    private (Node Node, float Shown, float Hidden)[] _sliders = [];
    private Tween? _slide;
    private bool _isEditBlocked,
        _isClothesTabActive;

    public bool IsEditable(int charLevel) => _metaData.IsEditable(_metaEntity, charLevel);

    /// <summary>
    /// Does nothing without a character or when the mode already matches, so a repeated call
    /// neither restarts the slide nor refills the panel.
    /// </summary>
    public void ChangeToEditMode(bool isInEditMode)
    {
        if (isInEditMode == _isInEditMode || CurrentCharacterItem == null)
            return;
        _isInEditMode = isInEditMode;
        if (isInEditMode)
            OpenEditScreen();
        else
            SlideEditUI(isShown: false);
    }

    public void ClothesClicked() => TabClicked(isClothes: true);

    public void MakeupClicked() => TabClicked(isClothes: false);

    private void TabClicked(bool isClothes)
    {
        if (_isEditBlocked || CurrentCharacterItem == null || isClothes == _isClothesTabActive)
            return;
        MarkTab(isClothes);
        // The block holds through both halves of the switch: the panel slides out, is refilled at
        // its hidden place and slides back in, and only then does SlideEditUI lift it.
        _isEditBlocked = true;
        _slide?.Kill();
        _slide = OptionGroupPanel.MoveAnchoredX(_sliders[0].Hidden, HideDuration).With(Ease.InCubic).OnComplete(ArrangeOptionGroupPanel);
    }

    private void ChooseAgain(MetaTaskItem task)
    {
        // Until this slide has ended, the block it sets also keeps TryOn, apply and cancel from
        // acting.
        SlideEditUI(isShown: false);
        ZoomIn(task);
        OpenOptions(task, isInEditMode: true);
    }

    private void OpenEditScreen()
    {
        MarkTab(isClothes: true);
        ArrangeOptionGroupPanel();
    }

    private void MarkTab(bool isClothes)
    {
        _isClothesTabActive = isClothes;
        ClothesButton.Node.Get<Picture>()!.Sprite = isClothes ? ActiveButtonSprite : InactiveButtonSprite;
        MakeupButton.Interactable = true;
        MakeupButton.Node.Get<Picture>()!.Sprite = isClothes ? InactiveButtonSprite : ActiveButtonSprite;
        // The makeup tab can be entered only if this level has at least one editable task there.
        MakeupButton.Interactable = _metaData.GetEditableMetaTaskItemsOfLevel(_charLevel, isClothes: false).Count > 0;
    }

    private void ArrangeOptionGroupPanel()
    {
        SlideEditUI(isShown: true);
        _activeMetaOptionGroupItems.ForEach(item => item.Node.Destroy());
        _activeMetaOptionGroupItems.Clear();
        foreach (var task in _metaData.GetEditableMetaTaskItemsOfLevel(_charLevel, _isClothesTabActive))
        {
            var item = Views.Create<CharacterOptionGroupItem>("CharacterOptionGroupItem", OptionGroupPanel);
            // A task counts as locked while the record holds no choice for it.
            item.Initialize(task, isLocked: _metaEntity.GetSelectedMetaTask(task) == null, () => ChooseAgain(task));
            _activeMetaOptionGroupItems.Add(item);
        }
    }

    private Tween SlideEditUI(bool isShown)
    {
        // Two slides at once would pull the same nodes to different places, so the running one is
        // dropped first.
        _slide?.Kill();
        _isEditBlocked = true;
        // The panels are switched on before they slide in, but switched off only after they have
        // slid out, so that both movements can be seen.
        if (isShown)
            EditSpecificPanels.SetActive(true);
        var slide = Tween.Sequence(Node);
        foreach (var (node, shown, hidden) in _sliders)
            slide.Join(node.MoveAnchoredX(isShown ? shown : hidden, HideDuration).With(Ease.OutCubic));
        return _slide = slide.OnComplete(() =>
        {
            _isEditBlocked = false;
            EditSpecificPanels.SetActive(isShown);
        });
    }

    /// <summary>
    /// With a resting x of 100, side 1 gives a hidden x of 1300 and side -1 gives -1100. The option
    /// group panel has to stay first, because TabClicked takes its hidden place from entry 0.
    /// </summary>
    private void RememberRestingPlaces()
    {
        _sliders = [Slider(OptionGroupPanel, 1), Slider(BackIcon, -1), Slider(ClothesButton.Node, 1), Slider(MakeupButton.Node, 1)];

        static (Node, float, float) Slider(Node node, int side) =>
            (node, node.AnchoredPosition.X, node.AnchoredPosition.X + side * SlideDistance);
    }
}
