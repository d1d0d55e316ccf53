namespace VevazAzovaz.Popups;

/// <summary>Asks whether the player really wants to leave the game.</summary>
public sealed class QuitPopup : BasePopup
{
    public override string GetName() => "quit";

    public void OnQuitButtonClick() => GameScene.Load(GameScene.QuitSceneIndex).Forget();
}
