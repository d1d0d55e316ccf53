public sealed partial class DebugOptions
{
    private const string Popups = "62 - Popups";

    [Option(Popups)]
    public PopupType GenericPopupType { get; set; }

    [Option(Popups)]
    public void OpenGenericPopup() => DebugPopups.OpenPopup(GenericPopupType);

    /// <summary>
    /// The type is read when the button is pressed, so selecting another one later does not change
    /// what was already enqueued.
    /// </summary>
    [Option(Popups)]
    public void EnqueueGenericPopup() => DebugPopups.EnqueuePopup(GenericPopupType);

    [Option(Popups)]
    public void ShowAutoPopupsGenericPopup() => DebugPopups.ShowAutoPopups();
}
