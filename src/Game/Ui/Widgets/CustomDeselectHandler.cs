namespace VevazAzovaz.Ui;

/// <summary>Hides a small panel when the player taps anywhere else.</summary>
public sealed class CustomDeselectHandler : Component, IDeselectHandler
{
    public AnimationLoop? DisappearLoop;

    /// <summary>Set again while the panel disappears, it brings the panel back.</summary>
    public bool Active;

    public void OnDeselect(Node? hit)
    {
        Active = false;
        Node.KillTweens();
        if (DisappearLoop is null) Node.SetActive(false);
        else DisappearLoop.StartAnim(Node).OnComplete(Disappeared);
    }

    protected override void OnEnable()
    {
        (Active, Node.Scale) = (true, Vector2.One);
        Pointer.Select(Node);
    }

    private void Disappeared()
    {
        if (Active) OnEnable();
        else Node.SetActive(false);
    }
}
