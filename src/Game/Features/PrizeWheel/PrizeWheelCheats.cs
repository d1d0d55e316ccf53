/*
 * Debug commands that force a wheel's result, reset the spins or log the prizes. Each checks what
 * it depends on first and throws CheatRefusedException if that is absent.
 */
using System.Text;

namespace RibbonRoom;

internal static class PrizeWheelCheats
{
    private static PrizeWheelHandler WheelHandler =>
        PrizeWheelHandler.Current ?? throw new CheatRefusedException("There is no prize wheel");

    [Cheat("Sets where the open prize wheel stops; spins and rewards are counted from 0")]
    public static void ArrangeSpin(int spinLevel, int rewardIndex)
    {
        var wheel = PopupManager.FindActivePopup<PrizeWheelPopup>() ?? throw new CheatRefusedException("The prize wheel is not open");
        // An index outside either list yields null, so a bad pair is refused before it reaches the
        // wheel. For a wheel of eight prizes, rewardIndex runs from 0 to 7.
        if (WheelHandler.WheelConfig.SpinDataList.ElementAtOrDefault(spinLevel)?.ItemDataList.ElementAtOrDefault(rewardIndex) == null)
            throw new CheatRefusedException($"Spin {spinLevel} has no prize {rewardIndex}");
        wheel.ForceSpinResult(spinLevel, rewardIndex);
    }

    [Cheat("Resets the spins of the prize wheel")]
    public static void ResetSpins()
    {
        if (BoardSceneController.Instance?.HomeScreenService == null)
            throw new CheatRefusedException("HomeUIController not found");
        // The reset comes first, so that the icon layout and the requested save both reflect the
        // restored spins.
        CurrentGame.Player!.User.ResetPrizeWheelSpins();
        CurrentGame.HomeUI?.Icons.UpdateLayout();
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Logs the possible rewards of each spin of the prize wheel")]
    public static void LogPrizes()
    {
        // Builds the whole list as one message; the printed indexes are those that ArrangeSpin
        // accepts.
        var text = new StringBuilder("DailyJackpot Awards\n");
        foreach (var (level, spin) in WheelHandler.WheelConfig.SpinDataList.Index())
        {
            text.Append($"SpinLevel {level}\n");
            foreach (var (index, prize) in spin.ItemDataList.Index())
                text.Append($"-[{index}] {prize.GetNameForAnalytics()}\n");
            text.Append('\n');
        }
        LogManager.LogDebugPanelMessage($"{text}");
    }
}
