/*
 * Shows a preview of the character wearing one option and passes a click to the callback from
 * Initialize, which must therefore run before the first click.
 */
namespace RibbonRoom;

/// <summary>The button of one option of a task, with a picture of the character.</summary>
public sealed class MakeoverOptionButton : Component
{
    public Figure OptionPreview = null!;
    public Node SelectionFrame = null!;

    private Action _onSelected = null!;

    public int OptionIndex { get; private set; }

    public void Initialize(CharacterAppearance preview, MakeoverTaskVisuals task, int optionIndex, bool isSelected, Action onSelected)
    {
        OptionIndex = optionIndex;
        _onSelected = onSelected;
        Node.Name = $"Option{optionIndex}";
        OptionPreview.Crop = task.OptionPreviewCrop;
        preview.ShowOnFigure(OptionPreview);
        SetSelected(isSelected);
    }

    public void SetSelected(bool isSelected) => SelectionFrame.SetActive(isSelected);

    /// <summary>
    /// A click does not move the frame. The owner has to call SetSelected on this button and on the
    /// one selected before.
    /// </summary>
    public void OnClicked() => _onSelected();
}
