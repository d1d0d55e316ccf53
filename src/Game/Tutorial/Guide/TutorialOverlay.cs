namespace RibbonRoom;

/// <summary>Everything that the tutorial draws: dim background, hand, arrow and text box.</summary>
public sealed class TutorialOverlay : Component
{
    public Picture Background = null!;
    public Button ScreenCoveringButton = null!;
    public TutorialHand Hand = null!;
    public TutorialArrow Arrow = null!;
    public TutorialTextBox TextBox = null!;

    /// <summary>The place of the character's face on the home screen, which the text box must not cover.</summary>
    public Node CharacterFaceOnHomeScreen = null!;

    public float FadeSeconds = 0.25f;

    /// <summary>The space that the hand needs below the point it touches, and that the arrow needs beside its target.</summary>
    public float SpaceBelowHand,
        SpaceBesideArrow;

    private readonly List<Rect> _areasAvoidedByTextBox = [];
    private float _dimBackgroundAlpha;

    public Node? HandOrArrowTarget => Hand.Target ?? Arrow.Target;

    public void ShowDimBackground(TutorialStepConfig config)
    {
        // In the tutorial of the road trip event, this step explains the whole map, so nothing is dimmed.
        var isAboutRoadTripMap =
            config.Index == TutorialStepId.FeaturePurpose && Tutorials.ActiveFeatureTutorialId == TutorialStepId.RoadTrip;
        var isHidden = config.HideBackground || isAboutRoadTripMap;
        SetDimBackground(isHidden ? 0 : config.DimBackgroundAlpha, blocksPointer: !isHidden);
    }

    public void ShowTapGesture(Node target) => ShowHand(Hand.TapGesture, target, destination: null);

    public void ShowDoubleTapGesture(Node target) => ShowHand(Hand.DoubleTapGesture, target, destination: null);

    public void ShowDragGesture(ItemController source, Node destination)
    {
        ShowHand(Hand.DragGesture, source.Node, destination);
        Hand.DraggedItemImage.Sprite = source.Data.Image;
    }

    /// <param name="fromAbove">True to point from above, false to point from below. The arrow changes sides if there is no room.</param>
    public void ShowArrow(Node target, bool fromAbove)
    {
        Hand.Hide();
        var area = GetAreaInOverlay(target);
        var hasRoomAbove = area.Max.Y + SpaceBesideArrow <= Screen.Height / 2;
        var hasRoomBelow = area.Min.Y - SpaceBesideArrow >= -Screen.Height / 2;
        var isArrowAbove = fromAbove ? hasRoomAbove : !hasRoomBelow;
        Arrow.Show(target, isArrowAbove ? TutorialArrowSide.Above : TutorialArrowSide.Below);
        var arrowMinY = isArrowAbove ? area.Max.Y : area.Min.Y - SpaceBesideArrow;
        _areasAvoidedByTextBox.Add(new Rect(area.Min.X, arrowMinY, area.Width, SpaceBesideArrow));
    }

    /// <summary>Shows the arrow on the side of the target with more room. Used for icons with other icons above and below them.</summary>
    public void ShowArrowFromSide(Node target)
    {
        Hand.Hide();
        var area = GetAreaInOverlay(target);
        var isArrowLeft = area.Center.X > 0;
        Arrow.Show(target, isArrowLeft ? TutorialArrowSide.Left : TutorialArrowSide.Right);
        var arrowMinX = isArrowLeft ? area.Min.X - SpaceBesideArrow : area.Max.X;
        _areasAvoidedByTextBox.Add(new Rect(arrowMinX, area.Min.Y, SpaceBesideArrow, area.Height));
    }

    /// <summary>
    /// Shows the step's text as near the target as possible without covering the nodes that are raised above the dim background.
    /// </summary>
    /// <param name="prefersTextBelowTarget">
    /// True to place the text below the target if possible. By default, the text is above targets that are low on the screen, and below
    /// all others.
    /// </param>
    /// <param name="targetOfText">The node that the text is about, if neither hand nor arrow points at it.</param>
    public void ShowText(TutorialStepConfig config, bool? prefersTextBelowTarget = null, Node? targetOfText = null)
    {
        var target = targetOfText ?? HandOrArrowTarget;
        if (TextBox.Config == config || target == null)
            return;
        if (!config.HasTextToShow(TutorialController.Instance.FeatureTutorialSequence.TextTableName))
            return;
        if (config.IsMetaStep && PopupManager.GetActivePopupCount() == 0)
            KeepTextBoxAwayFrom(CharacterFaceOnHomeScreen);
        var targetY = GetAreaInOverlay(target).Center.Y;
        var isTargetLowOnScreen = targetY <= -Screen.Height / 10;
        var centerY = TutorialTextBoxPlacement.FindTextBoxCenterY(
            TextBox.Node.Size.Y,
            targetY,
            prefersTextBelowTarget ?? !isTargetLowOnScreen,
            _areasAvoidedByTextBox,
            config.IsMetaStep ? [] : GetBoardButtonAreas()
        );
        TextBox.Show(config, centerY);
    }

    public void KeepTextBoxAwayFrom(Node node, float extraHeightAbove = 0)
    {
        // Ignores large nodes because the text box could not avoid covering them.
        if (GetAreaInOverlay(node) is { Height: < Screen.Height / 2 } area)
            _areasAvoidedByTextBox.Add(new Rect(area.Min, area.Size + new Vector2(0, extraHeightAbove)));
    }

    public void ResetAreasAvoidedByTextBox() => _areasAvoidedByTextBox.Clear();

    public void HideAll()
    {
        SetDimBackground(0, blocksPointer: false);
        Hand.Hide();
        Arrow.Hide();
        TextBox.Hide();
    }

    private List<Rect> GetBoardButtonAreas()
    {
        var scene = BoardSceneController.Instance;
        Node?[] nodes = [scene?.SelectedItemButtons?.Node, scene?.BoardScreenView.HomeButton.Node];
        return [.. nodes.OfType<Node>().Select(GetAreaInOverlay)];
    }

    private Rect GetAreaInOverlay(Node node) =>
        Rect.FromCorners(Node.WorldToLocal(node.WorldRect.Min), Node.WorldToLocal(node.WorldRect.Max));

    private void ShowHand(TutorialHandGesture gesture, Node target, Node? destination)
    {
        Arrow.Hide();
        Hand.Show(gesture, target, destination);
        if (Tutorials.ActiveStep == null)
            return;
        KeepTextBoxAwayFromHand(target);
        KeepTextBoxAwayFromHand(destination ?? target);
    }

    private void KeepTextBoxAwayFromHand(Node touchedNode)
    {
        var handBottom = GetAreaInOverlay(touchedNode).Center - new Vector2(0, SpaceBelowHand);
        _areasAvoidedByTextBox.Add(new Rect(handBottom, new Vector2(0, SpaceBelowHand * 1.4f)));
    }

    private void SetDimBackground(float alpha, bool blocksPointer)
    {
        Background.Node.BlocksPointer = blocksPointer;
        if (alpha == _dimBackgroundAlpha)
            return;
        _dimBackgroundAlpha = alpha;
        ActiveTweens.KillByTarget(Background);
        Background.Fade(alpha, FadeSeconds);
    }
}
