namespace RibbonRoom;

/// <summary>All that the tutorial draws: dim, hand, arrow and the heroine's speech. Hand and arrow follow their target.</summary>
public sealed class TutorialGuide : Component
{
    public Picture Background = null!;
    public Button FullScreenButton = null!;
    public TutorialHand Hand = null!;
    public TutorialArrow Arrow = null!;
    public TutorialTextBox TextBox = null!;

    /// <summary>Where the character's face is at home: the speech stays off it.</summary>
    public Node HomeCharacterFace = null!;

    public float FadeSeconds = 0.25f;

    /// <summary>What the hand takes up below the point it touches, and the arrow beside its target.</summary>
    public float SpaceBelowHand,
        SpaceBesideArrow;

    private readonly List<Rect> _uncoveredAreas = [];
    private float _dimAlpha;

    /// <summary>What the player is asked to touch.</summary>
    public Node? Target => Hand.Target ?? Arrow.Target;

    public void ShowDimBackground(TutorialStepConfig config)
    {
        // The road trip's lesson speaks of its whole map.
        var isHidden =
            config.HideBackground
            || (config.Index, TutorialController.Instance.SequenceMainStep) == (TutorialStepId.FeaturePurpose, TutorialStepId.RoadTrip);
        SetDimBackground(isHidden ? 0 : config.BackgroundAlpha, !isHidden);
    }

    public void ShowTap(Node target) => ShowHand(Hand.TapGesture, target, destination: null);

    public void ShowDoubleTap(Node target) => ShowHand(Hand.DoubleTapGesture, target, destination: null);

    public void ShowDrag(ItemController source, Node destination)
    {
        ShowHand(Hand.DragGesture, source.Node, destination);
        Hand.DraggedItemImage.Sprite = source.Data.Image;
    }

    /// <param name="fromAbove">Else from below. It comes from the other side where there is no room for it.</param>
    public void ShowArrow(Node target, bool fromAbove)
    {
        Hand.Hide();
        var area = GetLocalArea(target);
        fromAbove = fromAbove ? area.Max.Y + SpaceBesideArrow <= Screen.Height / 2 : area.Min.Y - SpaceBesideArrow < -Screen.Height / 2;
        Arrow.Show(target, fromAbove ? ArrowSide.Above : ArrowSide.Below);
        _uncoveredAreas.Add(new Rect(area.Min.X, fromAbove ? area.Max.Y : area.Min.Y - SpaceBesideArrow, area.Width, SpaceBesideArrow));
    }

    /// <summary>Points from the side with more room, where an icon has neighbours above and below.</summary>
    public void ShowArrowFromSide(Node target)
    {
        Hand.Hide();
        var area = GetLocalArea(target);
        var isLeft = area.Center.X > 0;
        Arrow.Show(target, isLeft ? ArrowSide.Left : ArrowSide.Right);
        _uncoveredAreas.Add(new Rect(isLeft ? area.Min.X - SpaceBesideArrow : area.Max.X, area.Min.Y, SpaceBesideArrow, area.Height));
    }

    /// <summary>Has the heroine say the step's text, as near the target as she can without covering anything raised.</summary>
    /// <param name="prefersBelow">The side she prefers; by default the one with more room.</param>
    /// <param name="targetOfText">What she speaks of, where nothing is pointed at.</param>
    public void ShowText(TutorialStepConfig config, bool? prefersBelow = null, Node? targetOfText = null)
    {
        if (TextBox.Config == config || (targetOfText ?? Target) is not { } target)
            return;
        if (!config.HasTextToShow(TutorialController.Instance.TutorialSequence.TextTable))
            return;
        var y = GetLocalArea(target).Center.Y;
        if (config.IsMetaStep && PopupManager.GetActivePopupCount() == 0)
            KeepNodeUncovered(HomeCharacterFace);
        Node?[] lines = config.IsMetaStep
            ? []
            : [SceneController.Instance?.SelectedItemButtons?.Node, SceneController.Instance?.BoardScreenView.HomeButton.Node];
        TextBox.Show(
            config,
            TextBoxPlacement.FindCenterY(
                TextBox.Node.Size.Y,
                y,
                prefersBelow ?? y > -Screen.Height / 10,
                _uncoveredAreas,
                [.. lines.OfType<Node>().Select(GetLocalArea)]
            )
        );
    }

    public void KeepNodeUncovered(Node node, float extraHeightAbove = 0)
    {
        // A whole popup cannot be kept clear, and need not be.
        if (GetLocalArea(node) is { Height: < Screen.Height / 2 } area)
            _uncoveredAreas.Add(new Rect(area.Min, area.Size + new Vector2(0, extraHeightAbove)));
    }

    public void ClearUncoveredAreas() => _uncoveredAreas.Clear();

    public void HideAll()
    {
        SetDimBackground(0, blocksPointer: false);
        Hand.Hide();
        Arrow.Hide();
        TextBox.Hide();
    }

    private Rect GetLocalArea(Node node) => Rect.FromCorners(Node.WorldToLocal(node.WorldRect.Min), Node.WorldToLocal(node.WorldRect.Max));

    private void ShowHand(HandGesture gesture, Node target, Node? destination)
    {
        Arrow.Hide();
        Hand.Show(gesture, target, destination);
        if (!TutorialController.Instance.HasActiveStep())
            return;
        foreach (var touched in (Node[])[target, destination ?? target])
            _uncoveredAreas.Add(
                new Rect(GetLocalArea(touched).Center - new Vector2(0, SpaceBelowHand), new Vector2(0, SpaceBelowHand * 1.4f))
            );
    }

    private void SetDimBackground(float alpha, bool blocksPointer)
    {
        Background.Node.BlocksPointer = blocksPointer;
        if (alpha == _dimAlpha)
            return;
        _dimAlpha = alpha;
        Tweens.Kill(Background);
        Background.Fade(alpha, FadeSeconds);
    }
}
