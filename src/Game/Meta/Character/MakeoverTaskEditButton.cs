namespace RibbonRoom;

/// <summary>The button of a task in edit mode. It is locked until the task is completed.</summary>
public sealed class MakeoverTaskEditButton : Component
{
    public Picture TaskImage = null!;
    public Node LockIcon = null!;

    private Action _onSelected = null!;
    private bool _isLocked;

    public void Initialize(MakeoverTask task, bool isLocked, Action onSelected)
    {
        _isLocked = isLocked;
        _onSelected = onSelected;
        Node.Name = $"Task{task.TaskNo}";
        TaskImage.Sprite = task.Visuals!.TaskImage;
        TaskImage.Alpha = isLocked ? 0.65f : 1;
        LockIcon.SetActive(isLocked);
    }

    public void OnClicked()
    {
        if (_isLocked)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        _onSelected();
    }
}
