namespace Groundwork;

/// <summary>
/// A small panel that opens when the player taps an object. A tap anywhere else closes it and still has its normal effect.
/// </summary>
public sealed class TooltipPanel : Component, IClickHandler
{
    private Node? _nodeThatOpenedTooltip;
    private bool _isClosing;

    /// <param name="opener">The object that opens the panel. Tapping it again closes the panel.</param>
    public void OpenOrClose(Node opener)
    {
        if (Node.Active && !_isClosing)
            Close();
        else
            Open(opener);
    }

    public void Open(Node? opener = null)
    {
        (_nodeThatOpenedTooltip, _isClosing) = (opener, false);
        Node.SetActive(true);
        Node.KillTweens();
        AnimationPreset.GetByName("PopIn").StartAnimation(Node);
    }

    public void Close()
    {
        if (!Node.Active || _isClosing)
            return;
        _isClosing = true;
        AnimationPreset.HideWithPop(Node);
    }

    void IClickHandler.OnClick(PointerEvent pointer) => Close();

    protected override void Update()
    {
        if (!Pointer.WasPressedThisFrame || Pointer.IsBlocked)
            return;
        var pressed = Pointer.HitTest(Pointer.Position);
        bool isOnPanel = pressed?.IsSelfOrDescendantOf(Node) == true;
        bool isOnOpener = _nodeThatOpenedTooltip is not null && pressed?.IsSelfOrDescendantOf(_nodeThatOpenedTooltip) == true;
        if (!isOnPanel && !isOnOpener)
            Close();
    }
}
