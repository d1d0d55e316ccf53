public sealed partial class DebugOptions
{
    private const string PopupsGroup = "62 - Popups";

    [Option(PopupsGroup)]
    public PopupType GenericPopupType { get; set; }

    [Option(PopupsGroup)]
    public void OpenGenericPopup() => DebugPopups.OpenPopup(GenericPopupType);

    [Option(PopupsGroup)]
    public void EnqueueGenericPopup() => DebugPopups.OpenPopupLater(GenericPopupType);

    [Option(PopupsGroup)]
    public void ShowAutoPopupsGenericPopup() => DebugPopups.CheckForAutomaticPopups();
}
