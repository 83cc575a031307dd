namespace Norvane;

/// <summary>The part of a weapon that deals damage.</summary>
public class TarvosWeaponDamagingTransformData : DataSet
{
    [Authored] Vector3 _damageBoxSize = new(0.3f, 1.4f, 0.3f);
    [Authored] Transform? _effectParent;
    [Authored] Collider3D? _sizeCollider;
    [Authored] Transform? _damageStartPoint;
    [Authored] Transform? _damageEndPoint;

    /// <summary>Half extents.</summary>
    public Vector3 DamageBoxSize => _damageBoxSize;
    public Transform? EffectParent => _effectParent;
    /// <summary>If set, its bounds and transform define the box.</summary>
    public Collider3D? SizeCollider => _sizeCollider;
    public Transform? DamageStartPoint => _damageStartPoint;
    public Transform? DamageEndPoint => _damageEndPoint;
}

/// <summary>The start positions of a weapon's projectiles, and their launch power.</summary>
public class TarvosShootingWeaponData : DataSet
{
    [Authored] DSGetter<NumericAttributeDataSet> _launchingPower = new();
    [Authored] Transform? _shootingPoint;

    /// <summary>Resolved on each use, because it may belong to the weapon's owner.</summary>
    public NumericAttributeDataSet? LaunchingPower => _launchingPower.GetDataSet(Context);
    public Transform? ShootingPoint => _shootingPoint;
}

public class TarvosWeaponTrailEffectData : DataSet
{
    [Authored] Color _trailColor;

    public Color TrailColor { get => _trailColor; set => _trailColor = value; }
}

public class TarvosWeaponManifest : MBDataSetManifest
{
    [Authored] DSInstaller<TarvosWeaponDamagingTransformData> _weaponTransformData = new();
    [Authored] DSInstaller<TarvosShootingWeaponData> _shootingTransformData = new();
    [Authored] DSInstaller<TransformRegistryDataSet> _transformRegistryData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _weaponTransformData.InstallField(actor);
        _shootingTransformData.InstallField(actor);
        _transformRegistryData.InstallField(actor);
    }
}

public class TarvosWeaponTrailEffectListManifest : TemplateDataListManifest<TarvosWeaponTrailEffectData>;
