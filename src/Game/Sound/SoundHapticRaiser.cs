namespace VevazAzovaz.Sound;

/// <summary>Plays a sound, a vibration or both with one call.</summary>
public static class SoundHapticRaiser
{
    public static void Raise(SoundController.Sounds sound, CustomHapticController.Haptics haptic)
    {
        Raise(sound);
        Raise(haptic);
    }

    public static void Raise(SoundController.Sounds sound) => EventBus<SoundEvent.PlayOneShot>.Raise(new(sound));

    public static void Raise(CustomHapticController.Haptics haptic) => EventBus<HapticEvent.PlayHaptic>.Raise(new(haptic));

    public static void RaiseButtonPress() => Raise(SoundController.Sounds.ButtonPress, CustomHapticController.Haptics.ButtonPress);

    public static void RaiseShopOpen() => Raise(SoundController.Sounds.ShopOpen, CustomHapticController.Haptics.ButtonPress);
}
