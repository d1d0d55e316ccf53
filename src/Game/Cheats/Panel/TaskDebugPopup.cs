/*
 * Opens for testers and rewrites its text about once a second from a new TaskDebugReport on the
 * save of the shown board and the generated tasks.
 */
namespace RibbonRoom;

/// <summary>Shows the state of task generation to testers, without changing it.</summary>
public class TaskDebugPopup : BasePopup
{
    private const float RefreshIntervalSeconds = 1;

    public Label ContentText = null!;

    private float _secondsSinceRefresh;

    public override string GetNameForAnalytics() => "TaskDebugger";

    public static void Open()
    {
        // A second call does nothing while the popup is active. The callback fills the text at
        // once instead of after the first interval.
        if (Installation.IsTester() && !PopupManager.IsPopupActive<TaskDebugPopup>())
            PopupManager.Open<TaskDebugPopup>(popup => popup.RefreshContent());
    }

    public void RefreshContent()
    {
        // Restarts the interval whoever calls, so the next automatic refresh comes a full second
        // later.
        _secondsSinceRefresh = 0;
        ContentText.Text = new TaskDebugReport(CurrentGame.ShownBoard?.PlayerSave, CurrentGame.GeneratedTasks).CreateReportText();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        _secondsSinceRefresh += Time.RealDeltaSeconds;
        if (_secondsSinceRefresh >= RefreshIntervalSeconds)
            RefreshContent();
    }
}
