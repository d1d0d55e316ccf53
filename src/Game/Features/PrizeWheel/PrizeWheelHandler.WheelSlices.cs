namespace RibbonRoom;

// The slices of each wheel, and the random choice of the winning one.
public sealed partial class PrizeWheelHandler
{
    /// <summary>
    /// Picks a slice by its probability. If the probabilities add up to less than the random number <paramref name="roll"/>, the last slice
    /// is used.
    /// </summary>
    public static int PickSliceIndex(List<PrizeWheelSliceData> slices, float roll)
    {
        float probabilitySum = 0;
        int lastIndex = Math.Min(slices.Count, SliceCount) - 1;
        for (int index = 0; index < lastIndex; index++)
        {
            probabilitySum += slices[index].Probability;
            if (probabilitySum >= roll)
                return index;
        }
        return lastIndex;
    }

    /// <summary>
    /// Returns the slices of a wheel. Slices without a valid reward are left out, and the others are repeated to fill the wheel.
    /// </summary>
    public List<PrizeWheelSliceData> GetWheelSlices(int spinIndex)
    {
        var slices = WheelConfig.SpinDataList[spinIndex].ItemDataList.FindAll(DoesSliceHaveReward);
        return [.. Enumerable.Range(0, SliceCount).Select(slot => slices[slot % slices.Count])];
    }

    private bool DoesWheelHaveRewards(int spinIndex) =>
        WheelConfig.SpinDataList.ElementAtOrDefault(spinIndex)?.ItemDataList.Exists(DoesSliceHaveReward) == true;

    private bool DoesSliceHaveReward(PrizeWheelSliceData slice) =>
        slice.IsJackpot() ? WheelConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).HasAnyReward() : slice.HasAnyReward();
}
