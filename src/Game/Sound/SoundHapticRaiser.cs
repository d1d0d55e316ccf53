namespace VevazAzovaz.Sound;

/// <summary>Plays a sound with one call. It is named after the vibrations that went with many, which no desktop has.</summary>
public static class SoundHapticRaiser
{
    public static void Raise(SoundController.Sounds sound) => EventBus<SoundEvent.PlayOneShot>.Raise(new(sound));

    public static void RaiseButtonPress() => Raise(SoundController.Sounds.ButtonPress);

    public static void RaiseShopOpen() => Raise(SoundController.Sounds.ShopOpen);
}
