/*
 * Shows one task as a picture button, dimmed and covered when locked, and hands a click on to the
 * callback it was given.
 */
namespace RibbonRoom;

/// <summary>The button of one task in the edit mode, locked until the task is done.</summary>
public sealed class CharacterOptionGroupItem : Component
{
    public Picture GroupItemImage = null!;
    public Node GroupLockedItem = null!;

    private Action _choose = null!;
    private bool _isLocked;

    public void Initialize(MetaTaskItem metaTaskItem, bool isLocked, Action choose)
    {
        (_isLocked, _choose) = (isLocked, choose);
        Node.Name = $"Task{metaTaskItem.TaskNo}";
        GroupItemImage.Sprite = metaTaskItem.MetaTaskItemData!.TaskImage;
        GroupItemImage.Alpha = isLocked ? 0.65f : 1;
        GroupLockedItem.SetActive(isLocked);
    }

    public void OnGroupSelection()
    {
        // The check comes before the sound, so a locked item stays silent and does not reach the
        // callback.
        if (_isLocked)
            return;
        SoundRaiser.RaiseButtonPress();
        _choose();
    }
}
