namespace RibbonRoom;

/// <summary>A small widget that closes at the player's next click.</summary>
public class AutoClosingWidget : Component, IDeselectHandler
{
    public AnimationPreset OpenAnimation = null!;
    public AnimationPreset CloseAnimation = null!;

    /// <summary>The scale at which the widget appears. A widget that replaces another one starts almost at full size.</summary>
    public float StartScale;

    public void Open()
    {
        Node.KillTweens(complete: true);
        Node.SetScale(StartScale);
        Node.SetActive(true);
        OpenAnimation.StartAnimation(Node).OnComplete(() => Node.Scale = Vector2.One);
    }

    public void Close()
    {
        Node.KillTweens(complete: true);
        if (Node.Active)
            CloseAnimation.StartAnimation(Node).OnComplete(() => Node.SetActive(false));
    }

    public void CloseWithoutAnimation()
    {
        Node.KillTweens();
        Node.SetActive(false);
    }

    void IDeselectHandler.OnDeselect(Node? pressedNode)
    {
        if (IsActiveAndEnabled)
            OnDeselected();
    }

    protected virtual void OnDeselected() => Close();

    protected override void OnEnable() => Pointer.SelectNode(Node);

    protected override void OnDisable()
    {
        if (Pointer.SelectedNode == Node)
            Pointer.SelectNode(node: null);
    }
}
