namespace VevazAzovaz.Meta;

/// <summary>The button of one option, which shows the character wearing it.</summary>
public sealed class MetaOptionController : Component
{
    public Figure OptionIcon = null!;
    public Node SelectedFrame = null!;

    private MetaTaskItem _metaTaskItem = null!;

    public int Index { get; private set; }

    public void Initialize(CharacterPicture icon, MetaTaskItem metaTaskItem, int index, bool isSelected)
    {
        (_metaTaskItem, Index) = (metaTaskItem, index);
        Node.Name = $"Option{index}";
        OptionIcon.Crop = metaTaskItem.MetaTaskItemData!.OptionCrop;
        icon.ShowOn(OptionIcon);
        ArrangeStatus(isSelected);
    }

    public void ArrangeStatus(bool isSelected) => SelectedFrame.SetActive(isSelected);

    public void OnMetaOptionClick()
    {
        var data = _metaTaskItem.MetaTaskItemData!;
        EventBus<MetaEvent.MetaOptionClick>.Raise(
            new(data.OptionSkinListPreRemoval, data.Option(Index), data.OtherOptions(Index), Index, _metaTaskItem.Level)
        );
        SoundHapticRaiser.Raise(CustomHapticController.Haptics.MetaEditOptions);
    }
}
