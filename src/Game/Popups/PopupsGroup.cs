public sealed partial class DPOptions
{
    private const string Popups = "62 - Popups";

    [Option(Popups)]
    public PopupType GenericPopupType { get; set; }

    [Option(Popups)]
    public void OpenGenericPopup() => PopupDPHelper.OpenPopup(GenericPopupType);

    [Option(Popups)]
    public void EnqueueGenericPopup() => PopupDPHelper.EnqueuePopup(GenericPopupType);

    [Option(Popups)]
    public void ShowAutoPopupsGenericPopup() => PopupDPHelper.ShowAutoPopups();
}
