namespace VevazAzovaz.Popups;

/// <summary>A popup that hears the back key first.</summary>
public interface IPopupBackable
{
    /// <summary>Whether the ordinary closing follows <see cref="OnPopupBack"/>.</summary>
    bool IsOpenAutoNextPopup();

    void OnPopupBack();
}
