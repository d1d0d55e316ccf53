namespace RibbonRoom;

// Reacts to the keys that the player presses in a board scene.
public sealed partial class BoardSceneController
{
    public async Task OnBackPressed()
    {
        await Async.Delay(0.1f, DestroyToken);
        if (GameRoot.Instance.IsLoadingScreenActive() || BoardController is not { IsInitialized: true })
            return;
        Node.GetComponent<BackKeyController>()?.GoBack(this);
    }

    protected override void UpdateEveryFrame()
    {
        if (Keyboard.WasPressed(Key.Escape))
            RunOrQueueKeyAction(StartBackNavigation);
        if (Keyboard.WasPressed(Key.Enter) || Keyboard.WasPressed(Key.Space))
            RunOrQueueKeyAction(Button.ClickTopmostButtonForAnyKey);
        if (Keyboard.WasPressed(Key.F3) && !Pointer.IsBlocked)
            TaskDebugPopup.Open();
    }

    private void StartBackNavigation() => OnBackPressed().FireAndForget();

    /// <summary>
    /// Runs the action of a pressed key. While the input is blocked, the action is queued like a tap. While the game switches between
    /// screens, the key press is ignored, because it was meant for the previous screen.
    /// </summary>
    private static void RunOrQueueKeyAction(Action keyAction)
    {
        if (!Pointer.IsBlocked)
            keyAction();
        else if (!GameRoot.Instance.IsLoadingScreenActive())
            Pointer.QueueKeyPress(keyAction);
    }
}
