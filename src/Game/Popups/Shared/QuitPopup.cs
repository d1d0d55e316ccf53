namespace RibbonRoom;

/// <summary>Asks whether the player really wants to leave the game.</summary>
public sealed class QuitPopup : BasePopup
{
    public Label DescriptionText = null!;

    public override string GetName() => "quit";

    protected override void OnStart()
    {
        base.OnStart();
        if (Store.IsFailing)
            DescriptionText.Text = Localizer.Text("key_quit_unsaved_desc");
    }

    public void OnQuitButtonClick() => GameScene.Load(GameScene.QuitSceneIndex).Forget();
}
