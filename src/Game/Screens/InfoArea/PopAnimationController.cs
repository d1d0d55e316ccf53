namespace RibbonRoom;

/// <summary>Scales a small widget in and out.</summary>
public abstract class PopAnimationController : Component
{
    public AnimationLoop ScaleUpLoop = null!;
    public AnimationLoop ScaleDownLoop = null!;

    /// <summary>What takes another's place begins near its size, or there would be a hole between the two.</summary>
    public float StartScale;

    protected void Open(Node widget, bool stopTweens)
    {
        if (stopTweens)
            widget.KillTweens(complete: true);
        widget.SetScale(StartScale);
        widget.SetActive(true);
        ScaleUpLoop.StartAnim(widget).OnComplete(() => widget.Scale = Vector2.One);
    }

    protected void Close(Node widget)
    {
        widget.KillTweens(complete: true);
        if (widget.Active)
            ScaleDownLoop.StartAnim(widget).OnComplete(() => widget.SetActive(false));
    }
}

/// <summary>Opens and closes the note that too many chests are unlocking.</summary>
public class WarningBoxAnimationController : PopAnimationController
{
    public void OpenWarningTextBox(Node box) => Open(box, stopTweens: false);
}

/// <summary>Opens and closes the undo button.</summary>
public class SellButtonAnimationController : PopAnimationController
{
    public void OpenUndoButton(Node button) => Open(button, stopTweens: true);

    public void CloseUndoButton(Node button) => Close(button);
}
