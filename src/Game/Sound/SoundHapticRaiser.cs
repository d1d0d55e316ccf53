namespace VevazAzovaz.Sound;

/// <summary>Plays a sound with one call. It is named after the vibrations that went with many, which no desktop has.</summary>
public static class SoundHapticRaiser
{
    /// <param name="dezovLevel">Merges climb a ladder of notes.</param>
    public static void Raise(SoundController.Sounds sound, int dezovLevel = 0) => Live.Sound?.PlayOneShot(sound, dezovLevel);

    public static void RaiseButtonPress() => Raise(SoundController.Sounds.ButtonPress);

    public static void RaiseShopOpen() => Raise(SoundController.Sounds.ShopOpen);
}
