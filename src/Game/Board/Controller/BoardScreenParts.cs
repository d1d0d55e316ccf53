namespace RibbonRoom;

/// <summary>The parts of the screen beside the board, such as the task strip and the sell button.</summary>
public sealed class BoardScreenParts
{
    public CameraController? CameraController => BoardSceneController.Instance?.CameraController;

    public SelectedItemButtons? SelectedItemButtons => BoardSceneController.Instance?.SelectedItemButtons;

    public BoardScreenView? BoardScreenView => BoardSceneController.Instance?.BoardScreenView;

    public SelectedItemInfoController? SelectedItemInfoController => SelectedItemButtons?.SelectedItemInfoController;

    public TaskStripController? TaskStrip => BoardScreenView?.TaskStrip;
}
