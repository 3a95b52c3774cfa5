Pod::Spec.new do |s|
  s.name = 'PrivateFiles'
  s.version = '1.0.0'
  s.summary = 'Keeps what the app stores out of backups, and replies out of storage'
  s.author = 'Orvik'
  s.homepage = 'https://orvik.example'
  s.license = 'UNLICENSED'
  s.source = { git: '' }
  s.platform = :ios, '16.4'
  s.swift_version = '5.9'
  s.static_framework = true
  s.source_files = '*.swift'
  s.dependency 'ExpoModulesCore'
end
