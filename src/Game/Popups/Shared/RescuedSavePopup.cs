namespace RibbonRoom;

/// <summary>Tells that a damaged save was opened from an older or partial copy, and leads to support.</summary>
public sealed class RescuedSavePopup : BasePopup
{
    public Label DescriptionText = null!;

    /// <param name="isLost">No copy could be read at all.</param>
    public void Initialize(bool isLost)
    {
        if (isLost)
            DescriptionText.Text = Localizer.Text("key_lost_save_desc");
    }

    public override string GetName() => "rescued_save";

    public void OnSupportClick() => SupportMail.Open();
}
