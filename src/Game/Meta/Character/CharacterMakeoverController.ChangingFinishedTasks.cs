/*
 * Slides the edit screen in and out, fills its panel with the tasks of the active tab, and opens
 * the options of a clicked task. Opening or switching a tab ends in SlideInTasksOfActiveTab, which
 * rebuilds the buttons while SetEditUIVisible moves the nodes. Each slide replaces the one in
 * _editUISlideTween. While _isEditUISliding is true, clicks on tabs and on the option row are
 * ignored. CacheEditUIPositions must run before the first slide.
 */
namespace RibbonRoom;

// The mode in which the player can choose other options for completed makeover tasks for free.
public sealed partial class CharacterMakeoverController
{
    private const float EditPanelSlideDistance = 1200;

    public Node EditPanelsParent = null!;
    public Node MakeoverEditPanel = null!;
    public Node BackButton = null!;
    public Button ClothesButton = null!,
        MakeupButton = null!;
    public Sprite ActiveTabSprite = null!,
        InactiveTabSprite = null!;
    public float EditPanelSlideSeconds = 0.4f;

    private readonly List<MakeoverTaskEditButton> _editTaskButtons = [];
    /// <summary>
    /// The x positions are absolute, so a slide that starts while another is under way still ends
    /// in the right place.
    /// </summary>
    private (Node Node, float Shown, float Hidden)[] _editUINodesWithPositions = [];
    private Tween? _editUISlideTween;
    private bool _isEditUISliding,
        _isClothesTabActive;

    public void SetEditMode(bool isEditing)
    {
        if (isEditing == _isEditing || AnimatedCharacter == null)
            return;
        _isEditing = isEditing;
        if (isEditing)
            OpenClothesTab();
        else
            SetEditUIVisible(isVisible: false);
    }

    public void OnClothesTabClicked() => SwitchEditTab(isClothesTab: true);

    public void OnMakeupTabClicked() => SwitchEditTab(isClothesTab: false);

    /// <summary>
    /// Moves just the panel out, and changes its buttons once it is out of sight. The sliding flag
    /// stays true through both halves, as SetEditUIVisible sets it again and clears it when the
    /// panel is back.
    /// </summary>
    private void SwitchEditTab(bool isClothesTab)
    {
        if (_isEditUISliding || AnimatedCharacter == null || isClothesTab == _isClothesTabActive)
            return;
        SetActiveEditTab(isClothesTab);
        _isEditUISliding = true;
        _editUISlideTween?.Kill();
        var hiddenPanelX = Array.Find(_editUINodesWithPositions, sliding => sliding.Node == MakeoverEditPanel).Hidden;
        _editUISlideTween = MakeoverEditPanel
            .MoveToAnchoredX(hiddenPanelX, EditPanelSlideSeconds)
            .SetEase(Ease.InCubic)
            .OnComplete(SlideInTasksOfActiveTab);
    }

    /// <summary>
    /// The slide and the zoom run side by side, and neither is awaited. Until the slide ends, the
    /// new option buttons don't react to clicks.
    /// </summary>
    private void OpenTaskOptionsForEditing(MakeoverTask task)
    {
        SetEditUIVisible(isVisible: false);
        ZoomInForTask(task).FireAndForget();
        OpenTaskOptions(task, isEditing: true);
    }

    private void OpenClothesTab()
    {
        SetActiveEditTab(isClothesTab: true);
        SlideInTasksOfActiveTab();
    }

    private void SetActiveEditTab(bool isClothesTab)
    {
        _isClothesTabActive = isClothesTab;
        ClothesButton.Node.GetComponent<Picture>()!.Sprite = isClothesTab ? ActiveTabSprite : InactiveTabSprite;
        // The button must be enabled before its sprite changes. Enabling it later would bring back the old sprite.
        MakeupButton.Interactable = true;
        MakeupButton.Node.GetComponent<Picture>()!.Sprite = isClothesTab ? InactiveTabSprite : ActiveTabSprite;
        // The makeup tab can't be clicked if this character has no makeup tasks with options.
        MakeupButton.Interactable = _makeoverData.GetTasksWithOptions(_characterLevel, isClothesTask: false).Count > 0;
    }

    private void SlideInTasksOfActiveTab()
    {
        SetEditUIVisible(isVisible: true);
        _editTaskButtons.ForEach(item => item.Node.Destroy());
        _editTaskButtons.Clear();
        foreach (var task in _makeoverData.GetTasksWithOptions(_characterLevel, _isClothesTabActive))
        {
            var item = ViewFactory.Create<MakeoverTaskEditButton>("MakeoverTaskEditButton", MakeoverEditPanel);
            // A task that isn't in the saved progress gets a locked button, so unfinished tasks
            // are listed too.
            item.Initialize(task, isLocked: _savedMakeoverProgress.FindCompletedTask(task) == null, () => OpenTaskOptionsForEditing(task));
            _editTaskButtons.Add(item);
        }
    }

    /// <summary>
    /// Returns the running slide so that a caller can finish it at once, as Initialize does with
    /// Complete.
    /// </summary>
    private Tween SetEditUIVisible(bool isVisible)
    {
        _editUISlideTween?.Kill();
        _isEditUISliding = true;
        // The parent is switched on before the nodes slide in, but switched off only after they
        // have slid out, or the movement couldn't be seen.
        if (isVisible)
            EditPanelsParent.SetActive(true);
        var slide = Tween.CreateSequence(Node);
        foreach (var (node, shown, hidden) in _editUINodesWithPositions)
            slide.AppendInParallel(node.MoveToAnchoredX(isVisible ? shown : hidden, EditPanelSlideSeconds).SetEase(Ease.OutCubic));
        _editUISlideTween = slide.OnComplete(() =>
        {
            _isEditUISliding = false;
            EditPanelsParent.SetActive(isVisible);
        });
        return _editUISlideTween;
    }

    /// <summary>
    /// Reads the nodes where the layout has put them. After a slide out, the hidden place would be
    /// taken for the shown one.
    /// </summary>
    private void CacheEditUIPositions()
    {
        _editUINodesWithPositions =
        [
            Slider(MakeoverEditPanel, 1),
            Slider(BackButton, -1),
            Slider(ClothesButton.Node, 1),
            Slider(MakeupButton.Node, 1),
        ];

        // With side 1, a node at x = 100 hides at 1300. With side -1, it hides at -1100.
        static (Node, float, float) Slider(Node node, int side) =>
            (node, node.AnchoredPosition.X, node.AnchoredPosition.X + side * EditPanelSlideDistance);
    }
}
