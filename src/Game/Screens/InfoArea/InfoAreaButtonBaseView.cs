namespace RibbonRoom;

/// <summary>An action button of the strip under the board.</summary>
public class InfoAreaButtonBaseView : Component
{
    public Button Button => Node.Get<Button>()!;

    public void Set(bool enable) => Node.SetActive(enable);

    public void Disable() => Set(false);

    public bool IsActive() => Node.IsActiveInTree;
}

/// <summary>A button whose action is paid for by watching an ad.</summary>
public class RewardedButtonView : InfoAreaButtonBaseView;
