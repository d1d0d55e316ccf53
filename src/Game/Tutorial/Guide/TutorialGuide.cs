namespace RibbonRoom;

/// <summary>All that the tutorial draws: dim, hand, arrow and the heroine's speech. Hand and arrow follow their target.</summary>
public sealed class TutorialGuide : Component
{
    public Picture Background = null!;
    public Button ClickDisabler = null!;
    public TutorialHand Hand = null!;
    public TutorialArrow Arrow = null!;
    public TutorialTextBox TextBox = null!;

    /// <summary>Where the character's face is at home: the speech stays off it.</summary>
    public Node HomeFace = null!;

    public float FadeSeconds = 0.25f;

    /// <summary>What the hand takes up below the point it touches, and the arrow beside its target.</summary>
    public float HandRoom,
        ArrowRoom;

    private readonly List<Rect> _clearAreas = [];
    private float _backgroundAlpha;

    /// <summary>What the player is asked to touch.</summary>
    public Node? Target => Hand.Target ?? Arrow.Target;

    public void ShowBackground(TutorialStepConfig config)
    {
        // The road trip's lesson speaks of its whole map.
        var isHidden =
            config.HideBackground
            || (config.Index, TutorialController.Instance.SequentialMainIndex) == (TutorialIndex.FeaturePurpose, TutorialIndex.RoadTrip);
        SetBackground(isHidden ? 0 : config.BackgroundAlpha, !isHidden);
    }

    public void StartHandTapAnimation(Node target) => ShowHand(Hand.Tap, target, destination: null);

    public void StartDoubleHandTapAnimation(Node target) => ShowHand(Hand.DoubleTap, target, destination: null);

    public void StartHandAnimation(ItemController source, Node destination)
    {
        ShowHand(Hand.Drag, source.Node, destination);
        Hand.Carried.Sprite = source.Data.Image;
    }

    /// <param name="fromAbove">Else from below. It comes from the other side where there is no room for it.</param>
    public void StartArrowAnimation(Node target, bool fromAbove)
    {
        Hand.Hide();
        var area = AreaOf(target);
        fromAbove = fromAbove ? area.Max.Y + ArrowRoom <= Screen.Height / 2 : area.Min.Y - ArrowRoom < -Screen.Height / 2;
        Arrow.Show(target, fromAbove ? ArrowSide.Above : ArrowSide.Below);
        _clearAreas.Add(new Rect(area.Min.X, fromAbove ? area.Max.Y : area.Min.Y - ArrowRoom, area.Width, ArrowRoom));
    }

    /// <summary>Points from the side with more room, where an icon has neighbours above and below.</summary>
    public void StartArrowFromTheSide(Node target)
    {
        Hand.Hide();
        var area = AreaOf(target);
        var isLeft = area.Center.X > 0;
        Arrow.Show(target, isLeft ? ArrowSide.Left : ArrowSide.Right);
        _clearAreas.Add(new Rect(isLeft ? area.Min.X - ArrowRoom : area.Max.X, area.Min.Y, ArrowRoom, area.Height));
    }

    /// <summary>Has the heroine say the step's text, as near the target as she can without covering anything raised.</summary>
    /// <param name="below">The side she prefers; by default the one with more room.</param>
    /// <param name="about">What she speaks of, where nothing is pointed at.</param>
    public void ActivateTutorialText(TutorialStepConfig config, bool? below = null, Node? about = null)
    {
        if (TextBox.Config == config || (about ?? Target) is not { } target)
            return;
        if (!config.UseTextBox(TutorialController.Instance.SequentialTutorial.TextTable))
            return;
        var y = AreaOf(target).Center.Y;
        if (config.IsMetaStep && PopupManager.GetActivePopupCount() == 0)
            KeepClear(HomeFace);
        Node?[] lines = config.IsMetaStep
            ? []
            :
            [
                SceneController.Instance?.GameplayNonScaledCanvasView?.Node,
                SceneController.Instance?.GameplayScaledCanvasView.HomeButton.Node,
            ];
        TextBox.Show(
            config,
            TextBoxPlacement.FindMiddle(
                TextBox.Node.Size.Y,
                y,
                below ?? y > -Screen.Height / 10,
                _clearAreas,
                [.. lines.OfType<Node>().Select(AreaOf)]
            )
        );
    }

    public void KeepClear(Node node, float above = 0)
    {
        // A whole popup cannot be kept clear, and need not be.
        if (AreaOf(node) is { Height: < Screen.Height / 2 } area)
            _clearAreas.Add(new Rect(area.Min, area.Size + new Vector2(0, above)));
    }

    public void ForgetClearAreas() => _clearAreas.Clear();

    public void HideAll()
    {
        SetBackground(0, blocks: false);
        Hand.Hide();
        Arrow.Hide();
        TextBox.Hide();
    }

    private Rect AreaOf(Node node) => Rect.Between(Node.ToLocal(node.WorldRect.Min), Node.ToLocal(node.WorldRect.Max));

    private void ShowHand(HandGesture gesture, Node target, Node? destination)
    {
        Arrow.Hide();
        Hand.Show(gesture, target, destination);
        if (!TutorialController.Instance.IsActiveTutorialExists())
            return;
        foreach (var touched in (Node[])[target, destination ?? target])
            _clearAreas.Add(new Rect(AreaOf(touched).Center - new Vector2(0, HandRoom), new Vector2(0, HandRoom * 1.4f)));
    }

    private void SetBackground(float alpha, bool blocks)
    {
        Background.Node.BlocksPointer = blocks;
        if (alpha == _backgroundAlpha)
            return;
        _backgroundAlpha = alpha;
        Tweens.Kill(Background);
        Background.Fade(alpha, FadeSeconds);
    }
}
