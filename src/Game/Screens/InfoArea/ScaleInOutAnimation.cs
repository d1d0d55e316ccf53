namespace RibbonRoom;

/// <summary>Scales a small widget in and out.</summary>
public abstract class ScaleInOutAnimation : Component
{
    public AnimationLoop ScaleUpLoop = null!;
    public AnimationLoop ScaleDownLoop = null!;

    /// <summary>What takes another's place begins near its size, or there would be a hole between the two.</summary>
    public float StartScale;

    protected void ScaleIn(Node widget, bool stopsRunningTweens)
    {
        if (stopsRunningTweens)
            widget.KillTweens(complete: true);
        widget.SetScale(StartScale);
        widget.SetActive(true);
        ScaleUpLoop.StartAnimation(widget).OnComplete(() => widget.Scale = Vector2.One);
    }

    protected void ScaleOut(Node widget)
    {
        widget.KillTweens(complete: true);
        if (widget.Active)
            ScaleDownLoop.StartAnimation(widget).OnComplete(() => widget.SetActive(false));
    }
}

/// <summary>Opens and closes the note that too many chests are unlocking.</summary>
public class ChestLimitWarningAnimation : ScaleInOutAnimation
{
    public void ShowWarning(Node box) => ScaleIn(box, stopsRunningTweens: false);
}

/// <summary>Opens and closes the undo button.</summary>
public class UndoButtonAnimation : ScaleInOutAnimation
{
    public void ShowUndoButton(Node button) => ScaleIn(button, stopsRunningTweens: true);

    public void HideUndoButton(Node button) => ScaleOut(button);
}
