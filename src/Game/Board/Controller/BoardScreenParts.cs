namespace RibbonRoom;

/// <summary>The parts of the screen beside the board, such as the task strip and the sell button.</summary>
public sealed class BoardScreenParts
{
    private TaskStripController? _taskStrip;

    public CameraController? CameraController => BoardSceneController.Instance?.CameraController;

    public SelectedItemButtons? SelectedItemButtons => BoardSceneController.Instance?.SelectedItemButtons;

    public BoardScreenView? BoardScreenView => BoardSceneController.Instance?.BoardScreenView;

    public SelectedItemInfoController? SelectedItemInfoController => SelectedItemButtons?.SelectedItemInfoController;

    public TaskStripController TaskStripController => _taskStrip ??= Node.Root.GetComponentInChildren<TaskStripController>()!;

    public CustomerTaskController? GetCustomerTaskController() => TaskStripController?.CustomerTaskController;

    public List<TaskCardController>? GetTaskCards() => GetCustomerTaskController()?.TaskCards;
}
