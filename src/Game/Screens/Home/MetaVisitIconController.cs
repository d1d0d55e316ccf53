namespace RibbonRoom;

/// <summary>Opens the collection of characters from the home screen.</summary>
public class MetaVisitIconController : Component
{
    public Button MetaVisitButton = null!;

    protected override void OnCreate() =>
        MetaVisitButton.Clicked += () => PopupManager.Open<CharacterScreenController>(popup => popup.Initialize());
}
