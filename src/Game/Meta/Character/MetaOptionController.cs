/*
 * Shows one choice of a makeover task as a cropped picture of the character. A click only runs the
 * callback from Initialize and leaves the frame alone, so the owner of the choice must move it
 * through ArrangeStatus.
 */
namespace RibbonRoom;

/// <summary>The button of one option, which shows the character wearing it.</summary>
public sealed class MetaOptionController : Component
{
    public Figure OptionIcon = null!;
    public Node SelectedFrame = null!;

    private Action _tryOn = null!;

    public int Index { get; private set; }

    public void Initialize(CharacterPicture icon, MetaTaskItemData task, int index, bool isSelected, Action tryOn)
    {
        (Index, _tryOn) = (index, tryOn);
        Node.Name = $"Option{index}";
        OptionIcon.Crop = task.OptionCrop;
        icon.ShowOn(OptionIcon);
        ArrangeStatus(isSelected);
    }

    public void ArrangeStatus(bool isSelected) => SelectedFrame.SetActive(isSelected);

    public void OnMetaOptionClick() => _tryOn();
}
