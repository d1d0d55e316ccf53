public sealed partial class DebugOptions
{
    private const string PopupsMenuGroup = "62 - Popups";

    [Option(PopupsMenuGroup)]
    public DebugPopupType GenericPopupType { get; set; }

    [Option(PopupsMenuGroup)]
    public void OpenGenericPopup() => DebugPopups.OpenPopup(GenericPopupType);

    [Option(PopupsMenuGroup)]
    public void EnqueueGenericPopup() => DebugPopups.QueuePopup(GenericPopupType);

    [Option(PopupsMenuGroup)]
    public void ShowAutoPopupsGenericPopup() => DebugPopups.RequestCheckForDuePopups();
}
