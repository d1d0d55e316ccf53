namespace RibbonRoom;

/// <summary>Tells that a damaged save was opened from an older or partial copy, and leads to support.</summary>
public sealed class RecoveredSavePopup : BasePopup
{
    public Label DescriptionText = null!;

    /// <param name="isSaveLost">No copy could be read at all.</param>
    public void Initialize(bool isSaveLost)
    {
        if (isSaveLost)
            DescriptionText.Text = Localizer.GetText("key_lost_save_desc");
    }

    public override string GetReportedName() => "rescued_save";

    public void OnSupportClicked() => SupportMail.Open();
}
