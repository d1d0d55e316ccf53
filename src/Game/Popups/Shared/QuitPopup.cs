namespace RibbonRoom;

/// <summary>Asks whether the player really wants to quit the game.</summary>
public sealed class QuitPopup : BasePopup
{
    public Label DescriptionText = null!;

    public override string GetNameForAnalytics() => "quit";

    protected override void OnStart()
    {
        base.OnStart();
        if (KeyValueStore.HasFlushFailed)
            DescriptionText.Text = Localizer.GetText("key_quit_unsaved_desc");
    }

    public void OnQuitClicked() => GameScenes.LoadScene(GameScenes.QuitSceneIndex).FireAndForget();
}
