namespace RibbonRoom;

/// <summary>Shows a small widget by scaling it up, and hides it by scaling it down.</summary>
public abstract class ScaleInOutAnimation : Component
{
    public AnimationPreset ScaleUpAnimation = null!;
    public AnimationPreset ScaleDownAnimation = null!;

    /// <summary>The scale at which the widget appears. A widget that replaces another one starts almost at full size.</summary>
    public float StartScale;

    protected void ScaleIn(Node widget, bool stopsRunningTweens)
    {
        if (stopsRunningTweens)
            widget.KillTweens(complete: true);
        widget.SetScale(StartScale);
        widget.SetActive(true);
        ScaleUpAnimation.StartAnimation(widget).OnComplete(() => widget.Scale = Vector2.One);
    }

    protected void ScaleOut(Node widget)
    {
        widget.KillTweens(complete: true);
        if (widget.Active)
            ScaleDownAnimation.StartAnimation(widget).OnComplete(() => widget.SetActive(false));
    }
}

/// <summary>Shows and hides the warning that no more chests can be unlocked at the same time.</summary>
public class ChestLimitWarningAnimation : ScaleInOutAnimation
{
    public void ShowWarning(Node warningPanel) => ScaleIn(warningPanel, stopsRunningTweens: false);
}

public class UndoButtonAnimation : ScaleInOutAnimation
{
    public void ShowUndoButton(Node button) => ScaleIn(button, stopsRunningTweens: true);

    public void HideUndoButton(Node button) => ScaleOut(button);
}
