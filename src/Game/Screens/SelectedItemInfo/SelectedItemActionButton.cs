namespace RibbonRoom;

public class SelectedItemActionButton : Component
{
    public Button Button => Node.GetComponent<Button>()!;

    public void SetVisible(bool isVisible) => Node.SetActive(isVisible);

    public void Hide() => SetVisible(false);

    public bool IsVisible() => Node.IsActiveInTree;
}

/// <summary>A button for an action that the player pays for by watching an ad.</summary>
public class WatchAdButton : SelectedItemActionButton;
