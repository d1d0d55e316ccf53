namespace RibbonRoom;

/// <summary>Informs the player that a damaged save was restored from an older or incomplete copy, and offers support.</summary>
public sealed class RecoveredSavePopup : BasePopup
{
    public Label DescriptionText = null!;

    /// <param name="hasRecoveryFailed">True if no copy could be read.</param>
    public void Initialize(bool hasRecoveryFailed)
    {
        if (hasRecoveryFailed)
            DescriptionText.Text = Localizer.GetText("key_lost_save_desc");
    }

    public override string GetNameForAnalytics() => "rescued_save";

    public void OnSupportClicked() => SupportMail.OpenMailProgram();
}
