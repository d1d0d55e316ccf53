namespace VevazAzovaz.Screens;

/// <summary>The check behind every "watch a clip" button.</summary>
public static class RewardedAds
{
    /// <summary>Whether a clip can play now; if not, a note at the button says why.</summary>
    public static bool IsReadyElseWarn(Button button)
    {
        if (MediationSDKController.Instance?.IsRewardedAdReady(true) == true)
            return true;
        var warnings = MasterController.Instance.CommonFactoryService.WarningTextFactory;
        if (Device.IsOnline)
            warnings.ThrowNotReady(button.Node.WorldPosition);
        else
            warnings.ThrowInternetWarning(button.Node.WorldPosition);
        return false;
    }
}
