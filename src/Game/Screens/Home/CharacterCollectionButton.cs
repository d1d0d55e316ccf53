/*
 * Opens the character collection popup and initializes it on each click.
 */
namespace RibbonRoom;

public class CharacterCollectionButton : Component
{
    public Button Button = null!;

    protected override void OnCreate() => Button.Clicked += () => PopupManager.Open<CharacterCollectionPopup>(popup => popup.Initialize());
}
