/*
 * Shows a freshly built TaskDebugReport in a label when opened and then about once a second from
 * the tick.
 */
namespace RibbonRoom;

/// <summary>Shows testers how task generation stands. It changes nothing.</summary>
public class TaskDebuggerPopup : BasePopup
{
    private const float RefreshInterval = 1;

    public Label ContentText = null!;

    private float _refreshTimer;

    public override string GetName() => "TaskDebugger";

    public static void Open()
    {
        // Does nothing for players who are not testers, or if the popup is already open.
        if (ConfigClient.IsTester() && !PopupManager.IsPopupActive<TaskDebuggerPopup>())
            PopupManager.Open<TaskDebuggerPopup>(popup => popup.RefreshContent());
    }

    public void RefreshContent()
    {
        // Every refresh restarts the interval, including one called from outside the tick.
        _refreshTimer = 0;
        ContentText.Text = new TaskDebugReport(CurrentGame.ShownBoard?.BoardEntity, TaskServices.TaskHandler).Write();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if ((_refreshTimer += Time.RealDelta) >= RefreshInterval)
            RefreshContent();
    }
}
