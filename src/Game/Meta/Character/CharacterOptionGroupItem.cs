namespace VevazAzovaz.Meta;

/// <summary>The button of one task in the edit mode, locked until the task is done.</summary>
public sealed class CharacterOptionGroupItem : Component
{
    public Picture GroupItemImage = null!;
    public Node GroupLockedItem = null!;

    private MetaTaskItem _metaTaskItem = null!;
    private bool _isLocked,
        _isVisit;

    public void Initialize(MetaTaskItem metaTaskItem, bool isLocked, bool isVisit)
    {
        (_metaTaskItem, _isLocked, _isVisit) = (metaTaskItem, isLocked, isVisit);
        Node.Name = $"Task{metaTaskItem.TaskNo}";
        GroupItemImage.Sprite = metaTaskItem.MetaTaskItemData!.TaskImage;
        GroupItemImage.Alpha = isLocked ? 0.35f : 1;
        GroupLockedItem.SetActive(isLocked);
    }

    public void OnGroupSelection()
    {
        if (_isLocked)
            return;
        SoundHapticRaiser.RaiseButtonPress();
        EventBus<MetaEvent.MetaEditOptionGroupSelected>.Raise(new(_isVisit, _metaTaskItem));
    }
}
